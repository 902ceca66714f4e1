import { $, h, move } from './dom';

/** What the phone itself lays over the app's windows: dialogs and its own full-screen pages. */
interface Layer {
  element: HTMLElement;
  /** What the back key does while the layer is on top. */
  back: () => void;
}

const layers: Layer[] = [];

export const topLayer = (): Layer | undefined => layers.at(-1);

const entrances = {
  dialog: [
    { opacity: 0, transform: 'scale(1.06)' },
    { opacity: 1, transform: 'none' },
  ],
  sheet: [{ transform: 'translateY(100%)' }, { transform: 'none' }],
  page: [{ transform: 'translateY(100%)' }, { transform: 'none' }],
};

/** Shows an element over the app and answers what takes it away. */
function openLayer(content: HTMLElement, kind: keyof typeof entrances, back: () => void): () => void {
  const before = document.activeElement as HTMLElement | null;
  const element = h('div', { className: `layer ${kind}-layer` }, content);
  if (kind === 'sheet') element.addEventListener('click', (event) => event.target === element && back());
  const layer = { element, back };
  layers.push(layer);
  $('#layers').append(element);
  void move(content, entrances[kind], { duration: 200 });
  // The dialog itself takes the keyboard, so that no button looks chosen before somebody chose. Enter means the first.
  content.tabIndex = -1;
  content.addEventListener('keydown', (event) => {
    if (event.key === 'Enter' && event.target === content) content.querySelector<HTMLElement>('.primary')?.click();
  });
  (content.querySelector<HTMLElement>('[data-first]') ?? content).focus({ preventScroll: true });
  return () => {
    if (!layers.includes(layer)) return;
    layers.splice(layers.indexOf(layer), 1);
    element.remove();
    // The keyboard goes back to the page that had it.
    if (before?.isConnected) before.focus({ preventScroll: true });
  };
}

/** Shows a layer until one of its ways out gives an answer. */
export function ask<T>(kind: keyof typeof entrances, left: T, content: (answer: (value: T) => void) => HTMLElement): Promise<T> {
  return new Promise((resolve) => {
    let close = () => undefined as void;
    const answer = (value: T) => {
      close();
      resolve(value);
    };
    close = openLayer(content(answer), kind, () => answer(left));
  });
}
