/*
 * Lets users post, list and delete feedback on two kinds of content, notices and materials, which
 * share one table. Each kind has its own three services, which differ in field names and pass
 * their kind as `about` to the common functions `post`, `listed` and `remove`. That value keeps
 * the kinds apart, so an id of one kind can't be listed or deleted through the services of the
 * other.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import type { ReaderFeedback } from '../tables/feedback';
import { keysOf } from '../../whose';

const mobile = 'mira-service-mobile/api/mobile';
const mostFiles = 9;

/**
 * The caller looks up the target and passes the result as `isKnown`, since each kind has its own
 * table. All checks come before the push, so a refused call stores nothing.
 */
function post(ask: Ask, about: ReaderFeedback['about'], isKnown: boolean): void {
  const { db, user, text } = ask;
  if (!isKnown) throw new Refusal('反馈的内容不存在');
  const files: { url: string; attach_type: string }[] = ask.json('attachList') ?? [];
  // Either files or a text is enough; only a post without both is refused.
  if (!files.length && !text('feedback_content')) throw new Refusal('反馈内容不能为空');
  if (files.length > mostFiles) throw new Refusal('附件过多');
  // The type must agree with the content: "0" with files, "2" without. Two photos sent with "2"
  // are refused.
  if (text('post_type') !== (files.length ? '0' : '2')) throw new Refusal('反馈类型错误');
  db.readerFeedback.push({
    id: db.newId(),
    about,
    targetId: text('info_id'),
    userId: user.id,
    at: now(),
    text: text('feedback_content'),
    files: files.map(({ url, attach_type }) => ({ path: url, isVideo: attach_type === '1' })),
  });
}

/** `filesName` is the field in which the service returns the files. */
function listed(ask: Ask, about: ReaderFeedback['about'], targetId: string, filesName: string) {
  // Feedback from the same second is ordered by id, so the order stays the same from one page to
  // the next.
  const found = ask.db.readerFeedback
    .filter((one) => one.about === about && one.targetId === targetId)
    .sort((a, b) => b.at.localeCompare(a.at) || b.id.localeCompare(a.id));
  return pageOf(ask, found, ({ id, userId, at, text, files }) => {
    // Feedback outlives its user: if the user isn't found, the name, photo and sex are empty.
    const user = byId(ask.db.users, userId);
    return {
      FEEDBACK_ID: id,
      USER_ID: userId,
      USER_NAME: user?.name ?? '',
      USER_IMG: user?.photo ?? '',
      USER_SEX: user?.sex ?? '',
      FEEDBACK_DATE: at,
      FEEDBACK_CONTENT: text,
      [filesName]: files.map(({ path, isVideo }) => ({ URL: path, ATTACH_TYPE: isVideo ? '1' : '0' })),
    };
  });
}

function remove({ db, user }: Ask, about: ReaderFeedback['about'], id: string): void {
  const feedback = byId(db.readerFeedback, id);
  // Also catches an unknown id, for which `about` is undefined, so a second delete of the same
  // feedback ends here.
  if (feedback?.about !== about) throw new Refusal('该反馈已被删除');
  if (feedback.userId !== user.id) throw new Refusal('只能删除自己的反馈');
  // Puts a new array in place of the old one, so code must read `db.readerFeedback` afresh and not
  // hold on to it.
  db.readerFeedback = db.readerFeedback.filter((one) => one !== feedback);
}

const posted = 'user_id info_id feedback_content? attachList{ url attach_type order_index } post_type';

// Only a published article takes new feedback; listing and deleting don't check this.
service(`${mobile}/info/app/add/feedback`, { form: 'microservice', ...keysOf(posted) }, (ask) =>
  post(ask, 'notice', Boolean(byId(ask.db.articles, ask.text('info_id'))?.published)),
);
service(`${mobile}/info/app/query/feedback`, { form: 'microservice', ...keysOf('pageIndex pageSize new_id user_id') }, (ask) =>
  listed(ask, 'notice', ask.text('new_id'), 'attachEntityList'),
);
service(`${mobile}/info/app/delete/feedback`, { form: 'microservice', ...keysOf('feedback_id') }, (ask) =>
  remove(ask, 'notice', ask.text('feedback_id')),
);

service(`${mobile}/store/insert/material/feedback`, { form: 'microservice', ...keysOf(posted) }, (ask) =>
  post(ask, 'material', Boolean(byId(ask.db.materials, ask.text('info_id')))),
);
service(
  `${mobile}/store/query/material/feedback`,
  { form: 'microservice', ...keysOf('pageIndex pageSize info_id user_id') },
  (ask) => listed(ask, 'material', ask.text('info_id'), 'ATTACH_LIST'),
);
service(`${mobile}/store/remove/feedback`, { form: 'microservice', ...keysOf('feedbackId') }, (ask) =>
  remove(ask, 'material', ask.text('feedbackId')),
);
