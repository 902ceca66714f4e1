import $ from 'jquery';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Makes elements of the class `wheel` turn to one of the texts, and says which one is in the middle now. Called
     * again it takes other texts, or turns to another one.
     */
    wheel(texts: string[], index?: number, onTurn?: (index: number) => void): this;
  }
}

$.fn.wheel = function (this: JQuery, texts: string[], index = 0, onTurn) {
  return this.each((_, element) => {
    const rows = texts.map((text) => $('<div role="option">').text(text)[0]);
    let middle = Math.max(0, Math.min(index, rows.length - 1));
    const mark = () => rows.forEach((row, at) => row.setAttribute('aria-selected', String(at === middle)));
    mark();
    $(element).attr({ role: 'listbox', tabindex: 0 }).off('.wheel').empty().append(rows);
    const height = rows[0]?.offsetHeight || 1;
    element.scrollTop = middle * height;
    $(element)
      .on('scroll.wheel', () => {
        const now = Math.min(Math.round(element.scrollTop / height), rows.length - 1);
        if (now === middle) return;
        middle = now;
        mark();
        onTurn?.(middle);
      })
      .on('click.wheel', '[role=option]', function () {
        element.scrollTo({ top: rows.indexOf(this) * height, behavior: 'smooth' });
      });
  });
};
