import { listIn, VekApi } from 'core';
import { request, worded } from 'kit';

const service = worded('MiraBrelService.question.QueryIsModeratorService', '加载筛选列表失败');

/** The ids of the boards that the user moderates. */
export async function moderatedBoards() {
  const result = await request(service, { user_id: VekApi.getLoginUser().USERID });
  return { ...result, boards: (listIn(result.data) ?? []).map(String) };
}
