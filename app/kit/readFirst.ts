import { type RequestResult, VekApiUI } from 'core';
import { keepOpen } from './changes';
import { covered } from './covered';

/**
 * Reads what the person is about to change, which may be another by now. Undefined when it can't be had, which she is told.
 * The window stays open meanwhile, for who left now would take it for saved.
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
