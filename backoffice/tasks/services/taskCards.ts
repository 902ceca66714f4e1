/*
 * Shows the task cards to the user and takes her reports on them. The state of a card isn't
 * stored: stateOf works it out from the user's reports and the end date, so saving a report is
 * enough to change the list, the detail and the number of unfinished cards. The list and that
 * number both start from begun, which leaves out cards that are still to come.
 */
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import type { TaskCard } from '../tables/taskCards';

const path = 'mira-service-mobile/api/mobile/usertask/app';
const forAll = 'anybody: everybody answers the same cards';
/**
 * Indexed by the result of stateOf, so the order must stay: missed, to do, done.
 */
const states = ['未完成', '待完成', '已完成'];

const reportsOf = ({ db, user }: Ask, { id }: TaskCard) =>
  db.taskReports.filter(({ cardId, userId }) => cardId === id && userId === user.id);

/** The state of a card for the user: 2 done, 1 still to do, 0 missed. */
function stateOf(ask: Ask, card: TaskCard): number {
  // Reports are checked before the date, so an answered card stays done after its end.
  if (reportsOf(ask, card).length) return 2;
  // The last day still counts: a card that ends today is 1, one that ended yesterday is 0.
  return card.end < day() ? 0 : 1;
}

function cardOf({ db, text }: Ask): TaskCard {
  const card = byId(db.taskCards, text('task_id'));
  if (!card) throw new Refusal('任务不存在');
  return card;
}

/** The task cards that have begun, the latest first. */
const begun = ({ db }: Ask): TaskCard[] =>
  db.taskCards.filter(({ begin }) => begin <= day()).sort((a, b) => b.begin.localeCompare(a.begin));

service(`${path}/page/task`, { form: 'microservice', keys: 'pageIndex pageSize' }, (ask) => {
  const { data, total } = ask.page(begun(ask));
  return {
    data: data.map((card) => ({
      TASK_ID: card.id,
      TASK_TITLE: card.title,
      TASK_IMG: card.picture,
      BEG_DATE: `${card.begin} 00:00:00`,
      END_DATE: `${card.end} 00:00:00`,
      FINISH_STATE: stateOf(ask, card),
      FINISH_STATE_NAME: states[stateOf(ask, card)],
      DATE_STATE: card.end < day() ? '任务已结束' : '进行中',
    })),
    total,
  };
});

service(`${path}/task/detail`, { form: 'microservice', keys: 'finishState taskId', whose: { taskId: forAll } }, (ask) => {
  // The text of a card is HTML and is sent percent-encoded, so the receiver has to decode it.
  const card = cardOf(ask);
  return {
    task: {
      taskTitle: card.title,
      finishStateName: states[stateOf(ask, card)],
      taskRequirements: encodeURIComponent(card.text),
    },
    report: reportsOf(ask, card).map(({ text, date, media }) => ({ content: text, resultDate: date, list: media })),
  };
});

service(
  `${path}/report/save`,
  {
    form: 'microservice JSON',
    keys: 'content usertaskReportAttchList[]{ url type order_index } result_date task_id user_id',
    whose: { task_id: forAll },
  },
  (ask) => {
    const { db, user, text, json } = ask;
    const card = cardOf(ask);
    if (card.end < day()) throw new Refusal('任务已结束');
    // One report for each user and card: a second one is refused, not merged with the first or put
    // in its place.
    if (reportsOf(ask, card).length) throw new Refusal('该任务已反馈');
    // Keeps just the address and the type of each file. `order_index` is dropped, and the files
    // stay in the order in which they were sent.
    const media = (json('usertaskReportAttchList') as { url: string; type: string }[]).map(({ url, type }) => ({ url, type }));
    if (media.length > 9) throw new Refusal('图片和视频总数不能超过9');
    // The report is stored under the user of the call, which is also where reportsOf looks for it.
    db.taskReports.push({ cardId: card.id, userId: user.id, text: text('content'), date: text('result_date'), media });
  },
);

service(
  `${path}/query/unfinishedtask`,
  { form: 'microservice', keys: '' },
  (ask) => begun(ask).filter((card) => stateOf(ask, card) === 1).length,
);
