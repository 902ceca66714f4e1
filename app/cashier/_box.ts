/** Writes a text into a box as if it were typed, so that the icons beside the box change too. */
export function fill(box: HTMLInputElement, text: string): void {
  box.value = text;
  box.dispatchEvent(new Event('input'));
}
