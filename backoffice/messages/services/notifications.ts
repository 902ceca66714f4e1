/*
 * Lets a user list, count, mark as read and delete notifications. Each handler that touches the
 * table goes through `own`, which limits it to the caller's notifications; for marking and
 * deleting, `asked` narrows these to the ids in the call.
 */
import { type Ask, Refusal, service } from '../../server/service';
import type { Notification } from '../tables/notifications';

const services = 'mira-service-mobile/api/mobile/msgnotify';

/**
 * `EXTRAS` travels as JSON text inside the answer, or as null when the message has no parameters.
 */
const row = ({ id, kind, subKind, kindName, refId, title, text, extras, at, read }: Notification) => ({
  msg_id: id,
  push_type_code: kind,
  push_sub_type: subKind,
  type_name: kindName,
  ref_id: refId,
  msg_title: title,
  msg_remark: text,
  create_date: at,
  read_state: read ? '1' : '0',
  EXTRAS: extras ? JSON.stringify(extras) : null,
});

const own = ({ db, user }: Ask) => db.notifications.filter(({ userId }) => userId === user.id);

/**
 * Ids that are unknown or belong to another user are silently passed over, so the result may be
 * shorter than the list, or empty.
 */
function asked(ask: Ask): Notification[] {
  const ids = ask.list('msg_ids');
  if (!ids.length) throw new Refusal('请选择消息');
  return own(ask).filter(({ id }) => ids.includes(id));
}

service(`${services}/query`, { form: 'microservice', keys: 'user_id pageIndex pageSize' }, (ask) => {
  // The table holds the oldest first; reversing the filtered copy puts the newest on page one.
  const { data, total } = ask.page(own(ask).reverse());
  return { data: data.map(row), total };
});

service(
  `${services}/read`,
  { form: 'microservice', keys: 'msg_ids user_id', whose: { msg_ids: 'anybody: the service takes only the caller’s own' } },
  (ask) => {
    const read = asked(ask);
    // `filter` returns the stored objects themselves, so this changes the table.
    for (const notification of read) notification.read = true;
    return { total: read.length };
  },
);

service(
  `${services}/delete`,
  { form: 'microservice', keys: 'msg_ids user_id', whose: { msg_ids: 'anybody: the service takes only the caller’s own' } },
  (ask) => {
    // The set compares objects by identity, which works because `asked` returns the very objects
    // in the table.
    const gone = new Set(asked(ask));
    ask.db.notifications = ask.db.notifications.filter((one) => !gone.has(one));
  },
);

/** The number of unread notifications, which the phone expects in `total`. */
service(`${services}/count`, { form: 'microservice', keys: 'user_id' }, (ask) =>
  Response.json({ success: true, data: null, total: own(ask).filter(({ read }) => !read).length }),
);

/** Urgent notifications, which the phone shows at once. */
service(`${services}/query/index`, { form: 'microservice', keys: '' }, (ask) =>
  own(ask)
    .filter(({ isUrgent, read }) => isUrgent && !read)
    .map(row),
);

/** Marks a store's message about a bill as read. There are no such messages in the demo. */
service(
  'BC62',
  { form: 'invokeOld', keys: 'depot_id msg_id', whose: { msg_id: 'anybody: nothing comes of it' } },
  () => undefined,
);
