// What the pages that send a text have in common.
import { $, VekApiUI } from 'core';

const box = () => $<HTMLTextAreaElement>('#dcontent');

/** The text in the page's box. If the box is empty, the user sees `demand`, and the cursor goes into the box. */
export function typedText(demand: string): string {
  const typed = box().val()!.trim();
  if (!typed) {
    box().val('').trigger('blur');
    void VekApiUI.showToast(demand, 1500).then(() => VekApiUI.focusInput(box()));
  }
  return typed;
}
