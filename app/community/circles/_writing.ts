// What the pages that send a text have in common.
import { $, VekApiUI } from 'core';

const box = () => $<HTMLTextAreaElement>('#dcontent');

/** What was typed. When that is nothing the person is told so, and the box waits for it. */
export function typedText(demand: string): string {
  const typed = box().val()!.trim();
  if (!typed) {
    box().val('').trigger('blur');
    void VekApiUI.showToast(demand, 1500).then(() => VekApiUI.focusInput(box()));
  }
  return typed;
}
