import { definePage } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

/** Asks how a member is to be contacted. */
export const page = definePage({
  ready: () => openPopUp(),
  close,
  leave,
  choose: (_record: unknown, entry: HTMLElement) => answer(entry.getAttribute('val')),
});
