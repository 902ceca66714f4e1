/*
 * Lets a user praise a post or comment on it. Both services go through add, which finds the post
 * by its id, stores the entry and returns the post's updated counts and lists.
 */
import { now } from '../../../server/days';
import { type Ask, Refusal, service } from '../../../server/service';
import { isReportFor } from '../../sales/reading';
import type { PostComment } from '../tables/talk';
import { talkAbout, talkRow, targetOf } from '../talk';

function add({ db, user, text }: Ask, said: Pick<PostComment, 'kind' | 'text'>) {
  const target = targetOf(db, text('photoshow_id'));
  if (!target) throw new Refusal('内容不存在或已删除');
  // One praise per user and post, while comments may repeat.
  if (said.kind === '1' && talkAbout(db, target).praises.some(({ userId }) => userId === user.id))
    throw new Refusal('您已经点过赞了');
  // Appending keeps the table in the order in which talkAbout promises its entries. The empty
  // replyToId makes each entry added here a comment of its own, not a reply.
  db.postComments.push({ ...target, ...said, id: db.newId(), userId: user.id, createdAt: now(), replyToId: '' });
  return talkRow(db, target);
}

const mobile = 'Vek.Mobile.API.dll/Vek.Mobile.API';
/** Everybody may see photo shows, but not every daily report. */
const whose = { photoshow_id: isReportFor };

service(`${mobile}/Mobile_Output_AddPraise`, { form: 'invoke', keys: 'user_id department_id photoshow_id', whose }, (ask) =>
  add(ask, { kind: '1', text: '' }),
);

service(
  `${mobile}/Mobile_Output_AddComment`,
  { form: 'invoke', keys: 'user_id department_id photoshow_id comment_content type', whose },
  (ask) => {
    const content = ask.text('comment_content').trim();
    if (!content) throw new Refusal('评论内容不能为空');
    return add(ask, { kind: '0', text: content });
  },
);
