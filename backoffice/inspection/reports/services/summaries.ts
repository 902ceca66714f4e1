/*
 * Lets a store's manager hand in a monthly summary, and lets summaries and stores be paged
 * through. The first service checks the caller and the input before it pushes one row to
 * `db.monthlySummaries`. The second reads these rows back, newest first, for one store or for the
 * caller. The third touches no summaries and pages the visible stores by town and search text.
 */
import { isManager } from '../../../stores/staff';
import { visibleStores } from '../../../server/ask';
import { now } from '../../../server/days';
import { pageOf } from '../../../server/paging';
import { isStaffOf } from '../../../server/rights';
import { Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';

const summaries = 'keloBrelService.service_ckdepot';

service(`${summaries}.VqAddDepotMgrRptService`, { form: 'invoke', keys: 'content images userId depotId' }, (ask) => {
  const { db, user, text } = ask;
  const storeId = text('depotId');
  if (text('userId') !== user.id || !isStaffOf(ask, storeId)) throw new Refusal('只能提交自己店铺的月总结');
  if (!isManager(user)) throw new Refusal('只有店长可以提交月总结');
  const photos = ask.list('images');
  // A text of spaces is allowed.
  if (!ask.params.content || !photos.length || photos.length > 9) throw new Refusal('请填写内容并上传1至9张图片');
  const content = String(ask.params.content);
  db.monthlySummaries.push({ id: db.newId(), storeId, userId: user.id, date: now(), text: content, photos });
});

service(
  `${summaries}.QueryVqDepotMgrRptService`,
  { form: 'invoke', keys: ['pageindex pagesize depotId', 'pageindex pagesize userId'] },
  (ask) => {
    const { db, user, text } = ask;
    const storeId = text('depotId');
    if (!storeId && text('userId') !== user.id) throw new Refusal('没有权限');
    // A given store id decides the filter; the user id counts only without one.
    const found = db.monthlySummaries.filter((one) => (storeId ? one.storeId === storeId : one.userId === user.id));
    // `filter` made a new array, so sorting in place leaves the table's order alone. The dates are
    // yyyy-MM-dd HH:mm:ss, so comparing them as text compares the times.
    found.sort((a, b) => b.date.localeCompare(a.date));
    return pageOf(ask, found, (one) => ({ RPT_DATE: one.date, CONTENT: one.text, IMAGES: one.photos.join() }));
  },
);

service(
  'keloBrelService.serviceCkdepot.VqCheckDeportPeopleSumQueryService',
  { form: 'invoke', keys: 'user_id pageindex pageSize checkName department_town', search: 'checkName' },
  (ask) => {
    // An empty town matches the '' in the list and so keeps stores of every town.
    const found = visibleStores(ask.db, ask.user).filter(
      ({ cityCode, name, code, contact }) =>
        ['', cityCode].includes(ask.text('department_town')) && ask.matches(name, code, contact),
    );
    return pageOf(ask, found, (store) => storeRow(ask.db, store));
  },
);
