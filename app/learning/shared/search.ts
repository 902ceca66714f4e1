import { $ } from 'core';

/** Puts a text into the search box, as if it had been typed. */
const write = (text: string): void =>
  void $('#searchKey')
    .val(text)[0]
    ?.dispatchEvent(new Event('input', { bubbles: true }));

export const clearSearch = (): void => write('');

/** Titles are searched as the box shows them: trimmed, and here in capitals. */
const searchAs =
  (shape: (typed: string) => string) =>
  (reload: () => void) =>
  (typed = String($('#searchKey').val() ?? '')): void => {
    write(shape(typed.trim()));
    reload();
  };

export const searchInCapitals = searchAs((typed) => typed.toUpperCase());
export const searchAsTyped = searchAs((typed) => typed);
