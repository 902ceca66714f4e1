/*
 * Turns a stored problem into the row that lists show, and into the longer row for its detail
 * view. The detail starts from the list row and adds the media, the people involved and the
 * mending, with user ids resolved to names on the way.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { storeRow } from '../../stores/rows';
import type { PatrolQuestion } from './tables/questions';

export const stateNames: Record<string, string> = { 0: '待整改', 1: '整改完成' };

export const nameOf = (db: Database, userId: string): string => byId(db.users, userId)?.name ?? '';
/**
 * A user who isn't found stays in the list with an empty name.
 */
const people = (db: Database, userIds: string[]) => userIds.map((userId) => ({ user_id: userId, user_name: nameOf(db, userId) }));

/** `kind` is "0" for the problem itself, "1" for how it was mended. */
export function questionRow(db: Database, question: PatrolQuestion, kind = '0') {
  const { name = '' } = byId(db.patrolItems, question.itemId) ?? {};
  // The store's fields come first, so that the problem's own fields win where both use the same
  // key.
  return {
    ...storeRow(db, byId(db.stores, question.storeId)!),
    question_id: question.id,
    question_type: kind,
    ch_item_id: question.itemId,
    item_name: name,
    name,
    state: question.state,
    remark: question.text,
    create_user_id: question.createdBy,
    create_user_name: nameOf(db, question.createdBy),
    create_date: question.createdAt,
  };
}

/**
 * Until the problem is mended, the text, media and date of the mending are empty strings and
 * proc_user_list is an empty array.
 */
export const questionDetail = (db: Database, question: PatrolQuestion, kind: string) => ({
  ...questionRow(db, question, kind),
  img_urls: question.photos,
  video_urls: question.videos,
  proc_user_id: question.handlerId,
  proc_user_name: nameOf(db, question.handlerId),
  ques_user_list: people(db, question.copyIds),
  proc_remark: question.fixText,
  proc_img_urls: question.fixPhotos,
  proc_video_url: question.fixVideos,
  proc_user_list: people(db, question.fixSentToIds),
  proc_date: question.fixedAt,
});
