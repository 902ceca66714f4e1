import { VekApiUI } from 'core';
import { mayBeDone } from './save';

const wouldLose = { msg: '返回后填写的内容会丢失。仍要返回吗？', sureText: '返回' };
let isAsking = false;

async function askToLeave(tellOthers: () => unknown): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  const isLeaving = await VekApiUI.confirmPop(wouldLose);
  isAsking = false;
  if (!isLeaving) return;
  tellOthers();
  device.windows.close();
}

/**
 * The answer to the back key of a page on which people write at length. If something is written, the window stays open
 * until the user agrees to lose the text:
 *
 *     onKeyBackCall: () => mayLeave(content.val() !== '' || media.count() > 0),
 *
 * After a change without an answer the user isn't asked: it may have been made, and she has been told. `tellOthers` is
 * called when the user leaves.
 */
export function mayLeave(isWritten: boolean, tellOthers: () => unknown = () => {}): boolean {
  const wouldLoseWords = isWritten && !mayBeDone();
  if (wouldLoseWords) void askToLeave(tellOthers);
  else tellOthers();
  return !wouldLoseWords;
}
