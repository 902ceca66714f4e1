import { $ } from 'core';

/** Titles are searched as the box shows them: trimmed, and here in capitals. */
const searchAs =
  (write: (typed: string) => string) =>
  (reload: () => void) =>
  (typed = String($('#searchKey').val() ?? '')): void => {
    $('#searchKey')
      .val(write(typed.trim()))[0]!
      .dispatchEvent(new Event('input', { bubbles: true }));
    reload();
  };

export const searchInCapitals = searchAs((typed) => typed.toUpperCase());
export const searchAsTyped = searchAs((typed) => typed);
