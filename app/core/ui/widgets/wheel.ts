import $ from 'jquery';
import { scrollByMouse } from './press';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Turns elements of the class `wheel` into wheels on which the user chooses one of the texts. `onTurn` gets the
     * index of the text in the middle. A second call changes the texts, or turns the wheel to another one.
     */
    wheel(texts: string[], index?: number, onTurn?: (index: number) => void): this;
  }
}

$.fn.wheel = function (this: JQuery, texts: string[], index = 0, onTurn) {
  return this.each((_, element) => {
    const rows = texts.map((text) => $('<div role="option" aria-selected="false">').text(text)[0]);
    // A wheel may move beyond its ends for a moment.
    const within = (at: number) => Math.max(0, Math.min(at, rows.length - 1));
    let middle = within(index);
    const mark = (isChosen: boolean) => rows[middle]?.setAttribute('aria-selected', String(isChosen));
    mark(true);
    scrollByMouse(element, 'scrollTop');
    $(element).attr({ role: 'listbox', tabindex: 0 }).off('.wheel').empty().append(rows);
    const height = rows[0]?.offsetHeight || 1;
    element.scrollTop = middle * height;
    $(element)
      .on('scroll.wheel', () => {
        const now = within(Math.round(element.scrollTop / height));
        if (now === middle) return;
        mark(false);
        middle = now;
        mark(true);
        onTurn?.(middle);
      })
      .on('click.wheel', '[role=option]', function () {
        element.scrollTo({ top: rows.indexOf(this) * height, behavior: 'smooth' });
      });
  });
};
