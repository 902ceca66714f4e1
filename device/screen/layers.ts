import { $, h, move } from './dom';

/** An element that the phone itself shows over the app's windows: a dialog or a full-screen page of its own. */
interface Layer {
  element: HTMLElement;
  /** Called by the back key while the layer is on top. */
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

/** Shows an element over the app, and returns a function that removes it. */
function openLayer(content: HTMLElement, kind: keyof typeof entrances, back: () => void): () => void {
  const before = document.activeElement as HTMLElement | null;
  const element = h('div', { className: `layer ${kind}-layer` }, content);
  if (kind === 'sheet') element.addEventListener('click', (event) => event.target === element && back());
  const layer = { element, back };
  layers.push(layer);
  $('#layers').append(element);
  void move(content, entrances[kind], { duration: 200 });
  // The dialog itself gets the focus, so that no button looks chosen in advance. Enter then presses the main button.
  content.tabIndex = -1;
  content.addEventListener('keydown', (event) => {
    if (event.key === 'Enter' && event.target === content) content.querySelector<HTMLElement>('.primary')?.click();
  });
  (content.querySelector<HTMLElement>('[data-first]') ?? content).focus({ preventScroll: true });
  return () => {
    if (!layers.includes(layer)) return;
    layers.splice(layers.indexOf(layer), 1);
    element.remove();
    // The element that had the focus before gets it back.
    if (before?.isConnected) before.focus({ preventScroll: true });
  };
}

/** Shows a layer until the user has answered. `left` is the answer if the user leaves it by the back key or a tap beside it. */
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
