import { h } from '../screen/dom';
import { ask } from '../screen/layers';

/** The mark for functions that a browser doesn't have and the phone only simulates. */
export const mark = () => h('span', { className: 'mark' }, '模拟');

export const button = (text: string, onclick: () => void, className = '') =>
  h('button', { type: 'button', className, onclick }, text);

/** Opens a page of the phone itself, marked as simulated. If the user leaves it, the answer is `left`. */
export function simulatedPage<T>(
  title: string,
  left: T,
  body: (answer: (value: T) => void) => (Node | null)[],
  className = '',
): Promise<T> {
  return ask('page', left, (answer) =>
    h(
      'div',
      { className: `simulated ${className}`, role: 'dialog', 'aria-modal': true, 'aria-label': title },
      h(
        'header',
        {},
        button('返回', () => answer(left)),
        h('h1', {}, title),
        mark(),
      ),
      h('div', { className: 'body' }, ...body(answer)),
    ),
  );
}

export const cancelled = (error: string) => ({ ok: false as const, error, cancelled: true });
