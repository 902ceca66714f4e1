import { $ } from 'core';

/** Puts a text into a field as if it had been typed, so that its clear icon comes and goes with it. */
export function fill(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** Runs this when the form's button is tapped, or when Enter is pressed in one of its fields. */
export function onSubmit(act: () => unknown): void {
  $('form').on('submit', () => {
    void act();
    return false;
  });
}
