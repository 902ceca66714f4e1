/*
 * Sends calls as different users and checks which records they get at. The first two tests go
 * through all services that aren't open: `fill` makes the parameters from a service's own key
 * sets, and `call` sends them in the service's call form. The first also takes ids from
 * `strangers`, which the clerk may not use. The other tests play through single cases with fixed
 * keys, and some change `office.db` directly to set up their case.
 */
import { expect, type Fields, type Office, test } from '../fixture';
import type { Database } from './database';
import { day } from './days';
import type { Keys } from './keys';
import type { Whose } from './rights';
import { allServices, type Service } from './service';

type Sent = Record<string, unknown>;

/** Values for a set of keys. Keys for which `given` returns nothing get an empty value. */
function fill(keys: Keys, given: (name: string) => string | undefined): Sent {
  const entries = [...keys]
    .filter(([name]) => name !== '*')
    .map(([name, { fixed, inner, isList }]) => {
      // These lists go out as pairs, the shape that `unwrap` reads: `sortby` becomes a record with
      // the `key` "sortby" and its value.
      if (inner && /^(filterFields|inFields)$/.test(name))
        return [name, Object.entries(fill(inner, given)).map(([key, value]) => ({ key, value }))];
      if (inner) return [name, isList ? [fill(inner, given)] : fill(inner, given)];
      // A fixed value wins over a given one. The size is tested before the page, because
      // `pageSize` matches both patterns: it gets 20, `pageIndex` gets 1 and `vip_id` an empty
      // text.
      const value =
        fixed ?? given(name) ?? (/page_?size/i.test(name) || name === 'end' ? '20' : /page|start/i.test(name) ? '1' : '');
      return [name, isList ? [value] : value];
    });
  return Object.fromEntries(entries);
}

/** Calls a service in its first form, as the app does. */
function call(office: Office, { name, forms: [form = ''] }: Service, sent: Sent, path: string, user: string) {
  const isJson = form.endsWith('JSON');
  // A form can only carry texts, so lists and records are sent as JSON texts, which the server
  // parses again.
  const asForm = (fields: Sent) =>
    Object.fromEntries(
      Object.entries(fields).map(([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)]),
    );
  const post = (to: string, fields: Sent) => office.post(to, isJson ? JSON.stringify(fields) : (asForm(fields) as Fields), user);
  // This form and `invokeOld` also begin with "invoke", so they must be tested before the general
  // case.
  if (form === 'invokeV3Java') return office.post(`/api?method=${name}${path}`, JSON.stringify({ dataJson: sent }), user);
  if (form === 'invokeOld') return post('/Method', { method_id: name + path, ...sent });
  if (form.startsWith('invoke')) return post(`/api?method=${encodeURIComponent(name + path)}`, sent);
  // A form such as "microservice POST" yields "POST", from which `identify` puts the same form
  // together again. Without a match no `method_type` is sent.
  const type = /GET|POST/.exec(form)?.[0];
  return post('/Microservice', { method_id: name + path, content_type: 'json', ...(type && { method_type: type }), ...sent });
}

/** Keys for which the demo has no record that they could name. */
const unrecorded = ['evaluate_id'];

/** A store of another company, which the clerk has nothing to do with. */
const farStore = '111';

/** Finds, for each kind of right, the id of a record that the clerk may not use. */
function strangers(db: Database, user: Database['users'][0]) {
  const idsOf = (rows: { id: string; storeId: string }[]) =>
    new Set(rows.filter(({ storeId }) => !['101', '102'].includes(storeId)).map(({ id }) => id));
  const company = new Set(db.stores.filter(({ companyId }) => companyId === '11').map(({ id }) => id));
  // Members are foreign only outside the whole company, but people already outside of stores 101
  // and 102, where the clerk works.
  const [members, people] = [idsOf(db.members.filter(({ storeId }) => !company.has(storeId))), idsOf(db.users)];
  // The first owner that a row names decides, in the order store, member, person. A row that names
  // none isn't far.
  const isFar = ({ storeId, memberId, userId, clerkId }: Fields) =>
    storeId ? !company.has(storeId) : memberId ? members.has(memberId) : people.has(userId ?? clerkId ?? '');

  // Has an owner of each kind, so that a record made from it is foreign whichever of them a right
  // looks at.
  const owned = { storeId: farStore, memberId: [...members][0]!, userId: [...people][0]!, clerkId: [...people][0]! };
  const bill = db.bills.find(({ storeId, memberId }) => storeId === farStore && memberId)!.id;
  const found = new Map<Whose, string>([
    ['store', farStore],
    ['sellingStore', farStore],
    ['person', owned.userId],
    ['member', owned.memberId],
    ['customer', owned.memberId],
    ['bill', bill],
    ['purchase', bill],
    ['billLine', db.pickOrders.find(({ storeId }) => !company.has(storeId))!.subOrderId],
  ]);
  /** Two records of each table: one of another company, and the last one. */
  const others = Object.values(db)
    .filter((rows): rows is Fields[] => Array.isArray(rows) && Boolean(rows[0]?.id))
    .flatMap((rows) => [rows.find(isFar)?.id ?? '', rows.at(-1)!.id!]);

  return (whose: Whose): string => {
    let id = found.get(whose);
    // Ids are remembered, so that a table gets its made-up record only once.
    if (id !== undefined) return id;
    // For a right that is a function, the first candidate that it refuses is taken, or an empty
    // text if it refuses none. Any other right is the name of a table, which gets a new record
    // owned by strangers.
    if (typeof whose === 'function') id = others.find((one) => !whose({ db, user }, one)) ?? '';
    else (db[whose as 'bills'] as object[]).push({ id: (id = `far ${whose}`), ...owned });
    found.set(whose, id);
    return id;
  };
}

test('a clerk gets nowhere with the ids of another company', async ({ office }) => {
  test.slow();
  const clerk = office.db.users.find(({ code }) => code === 'clerk')!;
  const strangerOf = strangers(office.db, clerk);
  const open: string[] = [];
  for (const service of allServices().filter((one) => !one.open)) {
    for (const [key, whose] of service.rights) {
      if (String(whose).startsWith('anybody: ') || unrecorded.includes(key)) continue;
      const id = strangerOf(whose);
      // For the key `path` the id isn't a parameter but is appended to the name of the service.
      const path = key === 'path' ? id : '';
      // The function notes the key when it runs, so `open` stays empty as long as calls are
      // refused before their answer is made.
      office.answer(service.name + path, () => open.push(`${service.name}: ${key}`));
      // Marks the key with "?" and looks for the mark in the filled set, which finds the key at
      // any depth.
      const isSentIn = (set: Keys) => JSON.stringify(fill(set, (name) => (name === key ? '?' : ''))).includes('"?"');
      const keys = service.sets.find(isSentIn) ?? service.sets[0]!;
      // Only the key under test gets a foreign id; the others keep their fixed, paging or empty
      // values.
      await call(
        office,
        service,
        fill(keys, (name) => (name === key ? id : undefined)),
        path,
        'clerk',
      );
    }
  }
  expect(open).toEqual([]);
  // The calls were refused because of their records, not because of wrong keys.
  expect(office.faults).toEqual([]);
});

test('no answer tells a clerk about members of another company', async ({ office }) => {
  test.slow();
  const { db } = office;
  const clerk = db.users.find(({ code }) => code === 'clerk')!;
  const member = db.members.find(({ clerkId }) => clerkId === clerk.id)!.id;
  // Goes by the kind of right, not by the name of the key: a key whose right is `store` gets 101.
  // Kinds that aren't listed get an empty value.
  const given: Partial<Record<string, string>> = { store: '101', sellingStore: '101', person: clerk.id, member };
  const company = new Set(db.stores.filter(({ companyId }) => companyId === '11').map(({ id }) => id));
  const far = new Set(db.members.filter(({ storeId }) => !company.has(storeId)).map(({ mobile }) => mobile));
  const telling: string[] = [];
  for (const service of allServices().filter((one) => !one.open)) {
    const sent = fill(service.sets[0]!, (name) => given[String(service.rights.get(name))]);
    const answer = JSON.stringify(await call(office, service, sent, '', 'clerk'));
    // Looks for eleven digits that begin with 1 and have no digit on either side, so parts of
    // longer numbers don't count. The answer is searched as JSON text, which reaches values at any
    // depth.
    if (answer.match(/(?<!\d)1\d{10}(?!\d)/g)?.some((mobile) => far.has(mobile))) telling.push(service.name);
  }
  expect(telling).toEqual([]);
});

test('a foreign record is found however a call names it', async ({ office }) => {
  const ask = (service: string, keys: Fields, user: string) => office.post(`/api?method=${service}`, keys, user);
  const list = { pageIndex: '1', pageSize: '10', check_name: '', user_id: '', depot_check_name: '', manage_typeId: '' };
  // `readList` finds store 111 in each of these spellings, even in "[111", from which it removes
  // the bracket. One foreign store beside the clerk's own is enough for a refusal.
  for (const depot_ids of ['111', '101,111', '101, 111', '["101","111"]', '[101, 111]', '"111"', '[111']) {
    const clerks = { ...list, depot_ids, dealer_ids: '', order_column: '1' };
    const { msg } = await ask('MiraBrelService.Vip.QueryClerkListService', clerks, 'clerk');
    expect(msg, depot_ids).toBe('没有该店铺的权限');
  }
  const sale = office.db.bills.find(({ storeId, state }) => storeId === farStore && state === 'settled')!;
  // A bill can be named by its id or its code, and both must give the answer for a bill that
  // doesn't exist.
  for (const order_id of [sale.id, sale.code])
    for (const user of ['clerk', 'manager'])
      expect(await ask('keloBrelService.service.sale.SalesInvoiceDecailQueryService', { order_id }, user), user).toMatchObject({
        msg: '单据不存在',
      });
  expect(office.faults).toEqual([]);
});

test('a clerk who helps out in another store works there as at home', async ({ office }) => {
  const { db } = office;
  const ask = async (method_id: string, keys: Fields) => (await office.post('/Method', { method_id, ...keys }, 'clerk')).obj;
  const stocktake = { DEPOT_ID: '102', P0670_ID: '0', BILL_SETDATE: day(), BILL_TYPE: '1' };
  const { V_BILL_NO: count } = await ask('B559', stocktake);
  // Both ways of paging ask for the first ten rows.
  const page = { pageIndex: '1', pageSize: '10', start: '0', end: '10' };
  expect((await ask('B551', { ...page, depot_id: '102' })).data).toContainEqual(expect.objectContaining({ P0670_ID: count }));

  const head = { bill_setdate: day(), bill_style_sort: '', bill_remark: '', set_department_name: '', get_department_name: '' };
  const created = { bill_id: '0', p0670_id: '0', depot_id: '102', get_department_id: '104', ...head };
  const { V_BILL_NO: id } = await ask('B83F', created);
  expect(db.transfers.find((one) => one.id === id)).toMatchObject({ fromStoreId: '102', toStoreId: '104' });
  expect(await ask('B83B', { p0670_id: id, depot_id: '102' })).toMatchObject({ SET_DEPARTMENT_ID: '102' });

  // Of the two stores, only the one that sends the goods may change a transfer that is still open.
  const coming = db.transfers.find(
    ({ state, toStoreId, fromStoreId }) => state === 'open' && toStoreId === '102' && fromStoreId !== '101',
  )!;
  // Store 101 was left out as the sender, because the clerk could change a transfer that his own
  // store sends. Status 0 is a refusal.
  expect(await office.post('/Method', { method_id: 'B82W', p0670_id: coming.id }, 'clerk')).toMatchObject({ status: 0 });
  expect(office.faults).toEqual([]);
});

test('a clerk who helps out shows its display and mends what an inspection found there', async ({ office }) => {
  const { db } = office;
  const task = db.displayTasks.find(
    ({ kind, storeIds, begin, end }) => kind === '0' && storeIds.length && begin <= day() && end >= day(),
  )!;
  // Gives the task to store 102 and then removes that store's reports, so that the clerk begins
  // with a new one.
  task.storeIds.push('102');
  db.displayReports = db.displayReports.filter(({ storeId }) => storeId !== '102');
  const show = (name: string, keys: Fields) => {
    const method_id = `mira-service-mobile/api/mobile/displaytask/app/${name}`;
    return office.post('/Microservice', { method_id, content_type: 'json', ...keys }, 'clerk');
  };
  const { data: report } = await show('savereport', { taskId: task.id, departmentId: '102', reportUserId: '3001' });
  const { id: itemId, samples } = db.displayItems.find(({ taskId }) => taskId === task.id)!;
  const photo = { itemId, imgId: samples[0]?.id ?? '-1', type: '0', url: 'a.jpg', reviewSequence: '0' };
  expect(await show('savereporteft', { reportId: report.reportId, ...photo })).toMatchObject({ success: true });

  const found = db.itemResults.find(({ reportId, result }) => {
    const visit = db.inspectionReports.find(({ id }) => id === reportId);
    return result === '0' && visit?.state === '1' && visit.rectifyBy;
  })!;
  // Moves the inspection to store 102, so that mending it depends on the clerk's work there.
  db.inspectionReports.find(({ id }) => id === found.reportId)!.storeId = '102';
  const mended = { re_report_id: '', depot_id: '102', user_id: '3001', report_id: found.reportId, plan_detail_id: found.itemId };
  const told = { commit_remark: '已整改', commit_imgs: 'a.jpg', commit_video_url: '' };
  const mending = '/api?method=MiraBrelService.checkDepot.SaveCommitRectifyItemService';
  expect(await office.post(mending, { ...mended, ...told }, 'clerk')).toMatchObject({ success: true });
  expect(await office.post(mending, { ...mended, ...told }, 'HZ0300')).toMatchObject({ success: false });
  expect(office.faults).toEqual([]);
});

test('a distributor sells for the store that he chooses, and sees nothing else of it', async ({ office }) => {
  const open = (user: string) => {
    const cart = { method_id: 'B474', depot_id: farStore, bill_type: '18', makeup: '0', bill_setdate: '' };
    return office.post('/Method', cart, user);
  };
  expect(await open('clerk')).toMatchObject({ status: 0 });
  const { status, obj } = await open('manager');
  expect(status).toBe(1);
  const header = (bill_id: string) => office.post('/Method', { method_id: 'B484', bill_id, depot_id: farStore }, 'manager');
  expect(await header(obj.V_BILL_ID)).toMatchObject({ status: 1 });
  const sold = office.db.bills.find(({ storeId, state }) => storeId === farStore && state === 'settled')!;
  const sale = '/api?method=keloBrelService.service.sale.SalesInvoiceDecailQueryService';
  // The manager may sell for this store and read the cart that he has opened, but a settled bill
  // of the same store is answered as if it didn't exist.
  expect(await office.post(sale, { order_id: sold.id }, 'manager')).toMatchObject({ success: false, msg: '单据不存在' });
  expect(office.faults).toEqual([]);
});
