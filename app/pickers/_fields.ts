import { $ } from 'core';

/** Puts a text into a field as if it had been typed, so that its clear icon comes and goes with it. */
export function fill(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** What the page's form does when its button is tapped, or Enter pressed in a line of it. */
export function onSubmit(act: () => unknown): void {
  $('form').on('submit', () => {
    void act();
    return false;
  });
}
