/*
 * Registers the services for a clerk's contact with members: text templates, the record of
 * contacts made, and messages to a group. Templates live in `messageTemplates`, where a clerk's
 * own ones can be added and removed. Contacts are appended to `careRecords`, which the record list
 * reads back, while group messages go to `groupMessages`. Checks come before the writes, so a
 * refused call changes nothing.
 */
import { tabQuery } from '../../keys';
import { inTab } from '../../list/inTab';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';

const topic = 'keloBrelService.vipMaintain';

/** Text templates for calls and messages, grouped by kind: the company's own, or those of the clerk whom the call names. */
service(
  `${topic}.QueryPosVipMaintainTemplateListService`,
  { form: 'invoke', keys: 'clerk_id type_query pageindex pagesize' },
  ({ db, text, page }) => {
    const [writer, code] = [text('clerk_id'), text('type_query')];
    // The code is translated into a name, which is then compared with the template titles. A code
    // that the dictionary lacks gives undefined, so no template matches, while an empty code lets
    // all titles through.
    const kind = db.dictionary.find((entry) => entry.list === 'VQ_MESSAGE_TEMPLATE MSG_TYPE2' && entry.code === code)?.name;
    const found = db.messageTemplates.filter(
      (one) => (writer ? one.kind === '0' && one.userId === writer : one.kind === '2') && (!code || one.title === kind),
    );
    // Paging runs over the distinct titles, not the templates: five templates under two titles are
    // two entries, and each title keeps all its texts on one page.
    const { data, total } = page([...new Set(found.map(({ title }) => title))]);
    return {
      data: data.map((msg_title) => ({
        msg_title,
        list: found
          .filter(({ title }) => title === msg_title)
          .map((one) => ({ id: one.id, msg_title, msg_content: one.text, user_id: one.userId })),
      })),
      total,
    };
  },
);

service(
  `${topic}.SaveVipMaintainTemplateService`,
  { form: 'invoke', keys: 'user_id msg_title msg_content msg_type state type' },
  ({ db, user, text }) => {
    if (!text('msg_title') || !text('msg_content')) throw new Refusal('标题和内容不能为空');
    // The owner is the user who makes the call, not the `user_id` that was sent. This is what lets
    // the same user delete the template later.
    db.messageTemplates.push({ id: db.newId(), kind: '0', userId: user.id, title: text('msg_title'), text: text('msg_content') });
  },
);

service(
  `${topic}.UpdateVipMaintainTemplateStateService`,
  { form: 'invoke', keys: 'id state', whose: { id: 'messageTemplates' } },
  ({ db, user, text }) => {
    const template = byId(db.messageTemplates, text('id'));
    // An unknown id is refused as well, because the missing template's `userId` is undefined and
    // so differs from the user's id.
    if (template?.userId !== user.id) throw new Refusal('只能删除自己的模版');
    // Only state "-1" deletes. Any other state passes the ownership check and changes nothing.
    if (text('state') === '-1') db.messageTemplates = db.messageTemplates.filter((one) => one !== template);
  },
);

/**
 * The keys are the codes that care records hold in `way`; the filter service and the record list
 * both take their labels from here.
 */
const ways: Record<string, string> = { 1: '短信', 2: '微信', 3: '电话', 4: '线下', 5: '到店' };

service(`${topic}.QueryClerkMaintainRecordFilterService`, { form: 'invoke', keys: 'clerk_id depot_id' }, () =>
  Object.entries(ways).map(([type, type_discribe]) => ({ type, type_discribe })),
);

service(
  `${topic}.QueryClerkMaintainRecordListService`,
  { form: 'invoke', keys: 'clerk_id depot_id beg_date end_date search_query query_type pageindex pagesize' },
  (ask) => {
    const { db, text } = ask;
    // Every care record must point to an existing member, since the callers read the name and
    // mobile number without a check.
    const of = (memberId: string) => byId(db.members, memberId)!;
    // Contacts that are planned but not yet made have no `doneAt` and must be dropped before
    // `during` looks at the date.
    const found = db.careRecords.filter(
      ({ clerkId, memberId, way, content, doneAt }) =>
        clerkId === text('clerk_id') &&
        doneAt &&
        ask.during(doneAt) &&
        (!text('query_type') || way === text('query_type')) &&
        ask.matches(of(memberId).name, of(memberId).mobile, content),
    );
    // Sorting in place is harmless to the table, because `filter` has already made a new array.
    // The latest contact comes first.
    const { data, total } = ask.page(found.sort((a, b) => (a.doneAt < b.doneAt ? 1 : -1)));
    return {
      data: data.map(({ id, memberId, way, content, doneAt }) => {
        const { name, mobile, photo, sex } = of(memberId);
        return {
          id,
          vip_id: memberId,
          vip_name: name,
          vip_mobile: mobile,
          vip_photo: photo,
          vip_sex: sex,
          type: way,
          type_discribe: ways[way],
          maintain_content: content,
          wh_time: doneAt.slice(0, 16),
        };
      }),
      total,
    };
  },
);

service(
  `${topic}.SaveVipMaintainLogService`,
  {
    form: 'invoke',
    keys: 'depot_id clerk_id vip_array{ vip_id vip_mobile } type maintain_type call_time remark maintain_content',
  },
  ({ db, user, text, number, json }) => {
    // All members are looked up before the first record is written, so one unknown id among
    // several refuses the call without saving a part of it.
    const members = (json('vip_array') as { vip_id: string }[]).map(({ vip_id }) => {
      const member = byId(db.members, vip_id);
      if (!member) throw new Refusal('没有找到该会员');
      return member;
    });
    for (const member of members) {
      // The contact is stored as already done and belongs to no task. It is credited to the
      // calling user, and to the member's own store if the call names none.
      db.careRecords.push({
        id: db.newId(),
        memberId: member.id,
        clerkId: user.id,
        storeId: text('depot_id') || member.storeId,
        way: text('type'),
        content: text('maintain_content'),
        remark: text('remark'),
        laterRemarks: [],
        dueAt: now(),
        doneAt: now(),
        callSeconds: number('call_time'),
        done: true,
        late: false,
        expired: false,
        taskId: '',
      });
    }
  },
);

service(
  'mira-service-mobile/api/mobile/vipsms/send/message',
  { form: 'microservice', keys: `${tabQuery} selectAll vipIds sms` },
  (ask) => {
    const { db, user, text, list } = ask;
    if (!text('sms')) throw new Refusal('短信内容不能为空');
    // With `selectAll` the message goes to the whole list, of which the phone has loaded only a part.
    const memberIds = text('selectAll') === '1' ? inTab(ask).map(({ id }) => id) : list('vipIds');
    // The ids are stored as they stand now, so later changes to the list do not alter who is on
    // record as a recipient.
    db.groupMessages.push({ id: db.newId(), userId: user.id, memberIds, text: text('sms'), sentAt: now() });
  },
);
