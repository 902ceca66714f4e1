import { type RequestResult, VekApiUI } from 'core';
import { keepOpen } from './changes';
import { covered } from './covered';

/**
 * Reads the data that the user is about to change, because a colleague may have changed them. After a failure the user
 * is told, and the result is undefined. The window stays open meanwhile: a user who left now would believe that her
 * change was saved.
 */
export async function readFirst<T>(
  read: () => Promise<RequestResult<T>>,
  failure: string,
): Promise<RequestResult<T> | undefined> {
  const result = await covered(keepOpen(read));
  if (result.success) return result;
  const reason = result.msg || failure;
  return void VekApiUI.showToast(result.unanswered ? `${reason}，请重试` : reason);
}
