/** Writes into a box as typing does, so that the icons beside it follow. */
export function fill(box: HTMLInputElement, text: string): void {
  box.value = text;
  box.dispatchEvent(new Event('input'));
}
