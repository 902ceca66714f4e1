/*
 * Drives the demo back office over HTTP and checks its answers together with its records. The
 * fixture hands a test its office: post sends a form or a JSON string, with the calling user's
 * code as the third argument, and office.db holds the records that the services read. So a test
 * can prepare a record, make a call and look at the same record afterwards. The office also keeps
 * lists of requests, log entries, faults and applied patches for the tests to inspect. The test of
 * the records themselves needs no server and builds two databases directly.
 */
import { createHash } from 'node:crypto';
import { strFromU8, unzipSync } from 'fflate';
import type { Ask } from '.';
import { clerkRole, managerRole } from './clerks/tables/people';
import { expect, type Fields, test } from './fixture';
import { createDatabase } from './server/database';

test('a user signs in, changes the password and is told when the session has ended', async ({ office }) => {
  expect(await office.post('/login', { usercode: 'clerk', password: 'wrong' })).toMatchObject({
    success: false,
    msg: '用户名或密码错误',
  });
  // The answer supplies the USERID and the SESSIONKEY that the rest of the test works with.
  const { data } = await office.post('/login', { usercode: 'clerk', password: '123456' });
  expect(data).toMatchObject({ USERTYPE: '2', DEPARTID: '101' });

  // The new password looks like escaped text, with %e9 in lower case here and %E9 in upper case at
  // the login below. Both must count as the same password, so comparing the raw strings would
  // fail.
  const change = { user_id: data.USERID, password: '123456', newpassword: '%u65B0-%e9' };
  // With a wrong current password the change is refused. The next call shows that the old password
  // still holds.
  expect(await office.post('/SavePassword', { ...change, password: '1' }, 'clerk')).toMatchObject({ success: false });
  expect(await office.post('/SavePassword', change, 'clerk')).toMatchObject({ success: true });
  expect(await office.post('/login', { usercode: 'clerk', password: '123456' })).toMatchObject({ success: false });
  expect(await office.post('/login', { usercode: 'clerk', password: '%u65B0-%E9' })).toMatchObject({ success: true });
  // Neither the old password nor the code of the new one may show up in the request log, in
  // whatever case its hex digits are written.
  expect(JSON.stringify(office.requests)).not.toMatch(/123456|65B0/i);

  const service = '/api?method=keloBrelService.service.menu.PeopleRoleQueryService';
  const headers = { SessionKey: data.SESSIONKEY };
  // Sends the session key from the login itself instead of naming a user to post, so that the key
  // is what gets tested.
  const roles = async () =>
    (
      await fetch(`${office.origin}/mobile${service}`, {
        method: 'POST',
        headers,
        body: new URLSearchParams({ user_id: data.USERID }),
      })
    ).json();
  expect(await roles()).toMatchObject({ success: true, data: [{ role_name: '店员' }] });
  // A changed secret makes the key issued earlier invalid: the same request with the same headers
  // succeeded one line before.
  office.db.sessionSecret = 'another';
  expect(await roles()).toEqual({ success: false, msg: 'mira Invalid Token' });
  // A call without a user also lacks the keys that name her, but the missing session is the cause.
  expect(await office.post(service, {})).toEqual({ success: false, msg: 'mira Invalid Token' });
});

test('a password is set only by who has the user in charge, and the guests’ account can do nothing else', async ({ office }) => {
  const idOf = (code: string) => office.db.users.find((user) => user.code === code)!.id;
  // Some user of store 102, so outside the manager's store but within the reach of the office.
  const stranger = office.db.users.find(({ storeId }) => storeId === '102')!.code;
  // Each row holds who calls, whose password is to be set and whether that succeeds. The manager
  // may do it for her clerk but not for someone in another store, and the clerk may do it for
  // herself but not for her manager.
  for (const [caller, user, success] of [
    ['register', 'office', false],
    ['clerk', 'manager', false],
    ['manager', stranger, false],
    ['supervisor', 'office', false],
    ['clerk', 'clerk', true],
    ['manager', 'clerk', true],
    ['supervisor', 'manager', true],
    ['office', stranger, true],
  ] as const) {
    const fields = { user_id: idOf(user), user_password: 'new' };
    const answer = await office.post('/api?method=keloBrelService.service.user.UpdatebyUserPwdService', fields, caller);
    expect(answer, `${caller} for ${user}`).toMatchObject({ success });
  }
  const roles = '/api?method=keloBrelService.service.menu.PeopleRoleQueryService';
  // The guests' account does have a session, so the refusal speaks of permission and not of an
  // invalid token.
  expect(await office.post(roles, { user_id: idOf('office') }, 'register')).toEqual({ success: false, msg: '没有权限' });
});

test('nobody frees another’s phone, renews another’s password, or registers into a store of his choice', async ({ office }) => {
  const [manager] = office.db.users.filter(({ code }) => code === 'manager');
  // Changes the record in place. The check after the calls looks at the same object and would see
  // whatever a service had written to it.
  Object.assign(manager, { deviceId: 'hers', passwordSetOn: '2020-01-01' });
  // Gives each listed key the value '1', for fields whose content doesn't matter here. It splits
  // at any white space, so a list may run over several lines.
  const filled = (keys: string) => Object.fromEntries(keys.split(/\s+/).map((key) => [key, '1']));

  const unbind = { ...filled('depot_id systemversion device_id device_model systemtype'), user_id: manager.id, is_bind: '0' };
  await office.post('/api?method=keloBrelService.service.user.UpdateUserDeviceService', unbind, 'clerk');
  const renew = JSON.stringify({ dataJson: { v1: { userId: manager.id } } });
  // The answers are not looked at. What counts is that the manager's record is unchanged after
  // both callers have tried.
  for (const caller of ['clerk', 'register'])
    await office.post('/api?method=miraBillsArchivesService.archives.UpdatePasswordEffectDateService', renew, caller);
  expect(manager).toMatchObject({ deviceId: 'hers', passwordSetOn: '2020-01-01' });

  const person = filled(`shift_id user_name user_birthday user_password verify_password user_sex vip_ssq user_code user_province
    user_city user_district user_hire_date user_create_name user_jobno user_img drp_role_code`);
  // The first two rows each differ from the third in one value, the store or the role, so each
  // refusal can be put down to that value alone.
  for (const [department_id, role_id, success] of [
    ['102', clerkRole, false],
    ['101', managerRole, false],
    ['101', clerkRole, true],
  ] as const) {
    const fields = { ...person, user_mobile: '19900000001', tradeInfo: '[]', department_id, role_id };
    const answer = await office.post('/api?method=MiraBrelService.drp.user.RegisterDrpUserService', fields, 'register');
    expect(answer, `${role_id} in ${department_id}`).toMatchObject({ success });
  }
  // Refusing a call is a regular answer and must not be recorded as a fault.
  expect(office.faults).toEqual([]);
});

test('what is no picture, video, sound, PDF or plain text is served as a download', async ({ office }) => {
  // 'image/png,text/html' begins like a picture, so a check of the beginning alone would let it
  // through. The PDF is the counterexample that keeps its own type.
  for (const type of ['text/xsl', 'text/javascript', 'text/html', 'image/png,text/html', 'application/pdf']) {
    // Puts the file straight into the store of files, where it can have any type without going
    // through an upload. Each round overwrites the one before.
    office.db.files.set('Attachment/a', { type, content: Buffer.from('alert(1)') });
    const { headers } = await fetch(`${office.origin}/UploadFiles/Attachment/a`);
    // headers.get gives null for an absent header, so the PDF must come without any
    // Content-Disposition.
    expect([headers.get('Content-Type'), headers.get('Content-Disposition')], type).toEqual(
      type === 'application/pdf' ? [type, null] : ['application/octet-stream', 'attachment'],
    );
  }
});

test('a disabled account is refused, one that has left is let in so that the app can tell', async ({ office }) => {
  const user = office.db.users.find(({ code }) => code === 'clerk')!;
  user.hasLeft = true;
  expect(await office.post('/login', { usercode: 'clerk', password: '123456' })).toMatchObject({ success: true });
  // hasLeft is still true here, so this also shows that being disabled outweighs having left.
  user.enabled = false;
  expect(await office.post('/login', { usercode: 'clerk', password: '123456' })).toMatchObject({ success: false });
});

/**
 * The one question that all the forms below put in their own way. Page 2 with 3 rows a page skips
 * the first three rows. The time in endDate is there to be dropped, since the period is expected
 * in plain dates.
 */
const asked = {
  depot_id: '104',
  begDate: '2024-05-01',
  endDate: '2024-05-31 23:59:59',
  keyword: '林',
  pageIndex: '2',
  pageSize: '3',
};
const { pageIndex, pageSize, ...filters } = asked;
const page = { pageIndex: 2, pageSize: 3 };
/**
 * The same filters as a list of key and value pairs, for the form that sends them as filterFields.
 */
const fields = Object.entries(filters).map(([key, value]) => ({ key, value }));

// The forms differ in where the filters lie and how the page is named. The legacy code sends start
// 3 and end 6 instead of page 2 of size 3. The nested form leaves the time off endDate and must
// still give the same period.
for (const [form, path, body] of [
  ['a form', '/api?method=some.service', asked],
  [
    'a form with a nested record',
    '/api?method=some.service',
    { 'v1[depot_id]': '104', 'v1[begDate]': '2024-05-01', 'v1[endDate]': '2024-05-31', 'v1[keyword]': '林', pageIndex, pageSize },
  ],
  ['JSON as a form', '/api?method=some.service', JSON.stringify({ method: 'some.service', dataJson: { v1: filters }, ...page })],
  [
    'JSON with a list of filters',
    '/api?method=some.service',
    JSON.stringify({ method: 'some.service', dataJson: { v1: { pageNumber: 2, pageSize: 3, filterFields: fields } }, ...page }),
  ],
  ['a legacy code', '/Method', { method_id: 'some.service', ...filters, start: '3', end: '6' }],
  ['a micro-service', '/Microservice', { method_id: 'some.service', content_type: 'x', ...asked }],
] as [string, string, Fields | string][]) {
  // Registers one test per form, so a failure names the form that is read wrongly.
  test(`a service reads the same from ${form}`, async ({ office }) => {
    // Stands in for a real service and returns what the ask has made of the request. That way the
    // reading is tested apart from any real data.
    office.answer('some.service', (ask: Ask) => ({
      store: ask.store?.name,
      period: ask.period,
      found: ask.matches('林静怡'),
      missed: ask.matches('沈佳慧'),
      ...ask.page([1, 2, 3, 4, 5]),
    }));
    // The entrances wrap their result differently, some in data and some in obj.
    const { data, obj } = await office.post(path, body, 'clerk');
    // Of the five numbers, page 2 holds the fourth and the fifth, while total still counts all
    // five. The keyword 林 matches 林静怡 but not 沈佳慧.
    expect(data ?? obj).toEqual({
      store: '上海静安店',
      period: { begin: '2024-05-01', end: '2024-05-31' },
      found: true,
      missed: false,
      data: [4, 5],
      total: 5,
    });
    // The log has the plain service name whichever entrance was used, and a single entry for the
    // call.
    expect(office.requests).toMatchObject([{ name: 'some.service', user: 'clerk' }]);
  });
}

test('a call that nobody answers, or whose service breaks, fails with its name and is logged', async ({ office }) => {
  // An error that is thrown inside a service must reach the caller as a message with the service's
  // name, while its own text goes to the log.
  office.answer('broken.service', () => {
    throw new Error('oops');
  });
  expect((await office.post('/api?method=no.such.service', {}, 'clerk')).msg).toContain('no.such.service');
  // This entrance reports failure by status 0, where the other one uses success.
  expect(await office.post('/Method', { method_id: 'BXYZ' }, 'clerk')).toMatchObject({
    status: 0,
    msg: '未找到业务配置文件！[BXYZ]',
  });
  expect((await office.post('/api?method=broken.service', {}, 'clerk')).msg).toContain('broken.service');
  // The s flag lets the dots run across line breaks. The pattern also asks for the three entries
  // in the order of the calls.
  expect(office.logged.join()).toMatch(/no\.such\.service.*BXYZ.*oops/s);
});

test('an uploaded photo is served back in every size, and never as a page that could run', async ({ office }) => {
  const form = new FormData();
  form.set('type', '10');
  // A script under the name and type of a web page: the content comes back unchanged, so the
  // headers have to keep it from running.
  form.set('file', new File(['<script>'], '我.html', { type: 'text/html' }));
  const { status, obj } = await office.post('/UploadFile', form, 'clerk');
  expect(status).toBe(1);
  // obj is the path below UploadFiles. The second path asks for a size by a folder after User/,
  // and the same bytes are expected for it.
  for (const path of [obj, obj.replace('User/', 'User/48x48/')]) {
    const answer = await fetch(`${office.origin}/UploadFiles/${path}`);
    expect(await answer.text()).toBe('<script>');
    expect(answer.headers.get('Content-Security-Policy')).toContain('sandbox');
  }
});

test('every picture that a record names can be drawn, and no other', async ({ office }) => {
  const { styleColors, users, members, stores, brands } = office.db;
  // A sample of the paths that records hold: the pictures of the first thirteen styles and one
  // each of a user, a member, a store and a brand.
  const paths = [
    ...[0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map(
      (at) => styleColors.find(({ styleId }) => styleId === office.db.styles[at]!.id)!.picture,
    ),
    users[0]!.photo,
    members.find(({ photo }) => photo)!.photo,
    stores[0]!.picture,
    brands[0]!.logo,
  ];
  for (const path of paths) {
    // Asks for a size where the path has an Original folder. A path without one is left as it is
    // by replace.
    const answer = await fetch(`${office.origin}/UploadFiles/${path.replace('Original', '48x60')}`);
    expect(answer.status, path).toBe(200);
    expect(await answer.text()).toContain(path.startsWith('Style') ? 'width="48" height="60"' : '<svg');
  }
  // An unknown user, an unknown style, a folder that doesn't exist and a folder without a file.
  // The name constructor is inherited by every plain object, so a careless lookup of the folder
  // would find something there.
  for (const path of ['User/1.svg', 'Style/Original/nothing.svg', 'constructor/1.svg', 'User/']) {
    expect((await fetch(`${office.origin}/UploadFiles/${path}`)).status, path).toBe(404);
  }
});

test('the network can be slow or lost', async ({ office }) => {
  // The cookie sets the network for this one request, so the calls don't affect each other.
  const get = (network: string) =>
    fetch(`${office.origin}/UploadFiles/User/3001.svg`, { headers: { Cookie: `network=${network}` } });
  // A lost network has to break the connection, which makes fetch reject. An error status would
  // still resolve.
  await expect(get('lost')).rejects.toThrow();
  const start = performance.now();
  expect((await get('slow')).status).toBe(200);
  // Only a lower bound is checked, so a busy machine can't fail the test by being slower still.
  expect(performance.now() - start).toBeGreaterThan(1900);
});

test('the update server offers nothing until it is given a patch', async ({ office }) => {
  const ask = async (query: string) => (await fetch(`${office.origin}/update/ajax.php?${query}`)).json();
  // Before any offer, status 0 means that there is no patch and the version data is empty.
  expect((await ask('act=getpatch&id=1')).status).toBe(0);
  expect((await ask('act=version')).data).toEqual({});

  // Maps each path in the archive to its new content.
  office.offerPatch({ 'html/a.html': '新' });
  const { status, data } = await ask('act=getpatch&id=1');
  expect(status).toBe(1);
  const archive = new Uint8Array(await (await fetch(`${office.origin}/update/${data.patch}`)).arrayBuffer());
  // The md5 is that of the zipped bytes as downloaded, not of the files in the archive.
  expect(createHash('md5').update(archive).digest('hex')).toBe(data.md5);
  expect(strFromU8(unzipSync(archive)['html/a.html']!)).toBe('新');

  // Reports the patch as applied, as a phone would. The office notes the id and md5 exactly as
  // they were sent.
  await fetch(`${office.origin}/update/ajax.php?act=update_event`, {
    method: 'POST',
    body: new URLSearchParams({ id: data.id, md5: data.md5 }),
  });
  expect(office.appliedPatches).toEqual([{ id: data.id, md5: data.md5 }]);

  const offer = (type: string) =>
    fetch(`${office.origin}/demo/patch`, { method: 'POST', body: '{"html/b.html":"更新"}', headers: { 'Content-Type': type } });
  // A body sent as plain text is refused and leaves the earlier offer standing, as its unchanged
  // md5 shows. The same body sent as JSON replaces it.
  expect((await offer('text/plain')).status).toBe(415);
  expect((await ask('act=getpatch&id=1')).data.md5).toBe(data.md5);
  expect((await offer('application/json')).status).toBe(200);
  expect((await ask('act=getpatch&id=1')).data.md5).not.toBe(data.md5);
});

test('a message reaches the phones that listen under its alias or tag', async ({ office }) => {
  // The answer arrives while its body stays open, and later messages come through that body.
  const listening = await fetch(`${office.origin}/push?alias=3001&tags=101,102`);
  const reader = listening.body!.pipeThrough(new TextDecoderStream()).getReader();
  // Takes the opening chunk off the stream, so that the next read yields the pushed message.
  await reader.read();
  // push returns how many listeners it reached. 3002 is neither the alias nor a tag of this one,
  // and had the message been sent all the same, the read below would get it first.
  expect(office.push('3002', { title: '别人的', text: '' })).toBe(0);
  expect(office.push('102', { title: '新任务', text: '请查看', extra: { ref_type: 6 } })).toBe(1);
  const { value } = await reader.read();
  // An event of the stream starts with "data: ". JSON.parse ignores the line breaks that end it.
  expect(JSON.parse(value!.slice('data: '.length))).toEqual({ title: '新任务', text: '请查看', extra: { ref_type: 6 } });
});

test('the records hang together and are the same every time', () => {
  const db = createDatabase();
  // Collects the ids of a table and fails on a duplicate, since a set would then be smaller than
  // its rows.
  const ids = (rows: { id: string }[]) => {
    const known = new Set(rows.map(({ id }) => id));
    expect(known.size).toBe(rows.length);
    return known;
  };
  const [stores, users, members, skus] = [ids(db.stores), ids(db.users), ids(db.members), ids(db.skus)];
  ids(db.stock);
  ids(db.bills);
  expect(new Set(db.bills.map(({ code }) => code)).size).toBe(db.bills.length);
  // Taken after the database is built, so that a sale made up to that moment doesn't count as
  // lying in the future.
  const now = Date.now();
  // Gathers the bills that break a rule: an unknown store, member, article or clerk, a future
  // sale, no lines, or shares that don't add up to exactly 100. A bill without a member is
  // allowed. Comparing the list with an empty one shows the offending bills on failure.
  const loose = db.bills.filter(
    (bill) =>
      !stores.has(bill.storeId) ||
      (bill.memberId && !members.has(bill.memberId)) ||
      Date.parse(bill.soldAt) > now ||
      !bill.lines.length ||
      bill.lines.some(({ skuId }) => !skus.has(skuId)) ||
      bill.clerkShares.some(({ clerkId }) => !users.has(clerkId)) ||
      bill.clerkShares.reduce((sum, { percent }) => sum + percent, 0) !== 100,
  );
  expect(loose).toEqual([]);
  expect(db.members.filter(({ storeId, clerkId }) => !stores.has(storeId) || (clerkId && !users.has(clerkId)))).toEqual([]);

  const again = createDatabase();
  expect(again.members).toEqual(db.members);
  // The times of today's sales depend on the clock, so only the last 500 bills are compared, which are older.
  expect(again.bills.slice(-500)).toEqual(db.bills.slice(-500));
  // Two databases must not share records, or a change made in one test would show up in another.
  again.users[0]!.name = '改名';
  expect(db.users[0]!.name).not.toBe('改名');
});

test('users see the stores they look after, narrowed by what they filter', async ({ office }) => {
  // Joins the store codes in the order of the answer, so the expectations below check the order as
  // well as the choice.
  const names = async (user: string, filter: Fields = {}) => {
    const { data } = await office.post(
      '/api?method=MiraBrelService.depot.CheckUserBandingDepotService',
      { user_id: '', dealer_ids: '', depot_check_name: '', manage_typeId: '', ...filter },
      user,
    );
    return data.data.map((row: Fields) => row.department_user_id).join(' ');
  };
  expect(await names('clerk')).toBe('HZ01');
  expect(await names('supervisor')).toBe('HZ01 HZ02 HZ03 SH01 SH02 NJ01 SX01');
  // Both filters apply together, and they narrow the stores that the user may see.
  expect(await names('office', { dealer_ids: '12', depot_check_name: '成都' })).toBe('CD01 CD02');
  expect(await names('office', { dealer_ids: '-2', manage_typeId: '3' })).toBe('SX01 WH01');
});

test('members are found by what they bought', async ({ office }) => {
  // Asks for the first page of 20 as the manager. A wish overrides the defaults because it is
  // spread last.
  const list = async (wish: Fields) =>
    (
      await office.post(
        '/api?method=MiraBrelService.Vip.QueryVipListService',
        { user_id: '', select_type: '', check_name: '', vip_extend_id: '', pageindex: '1', pagesize: '20', ...wish },
        'manager',
      )
    ).data;
  const { data, total } = await list({ order_column: '3', order_type: '1' });
  const spent = data.map((member: Record<string, number>) => member.vip_retail_sums);
  // sort works in place, so it gets a copy. Otherwise the list would be compared with itself and
  // pass in any order.
  expect(spent).toEqual([...spent].sort((a, b) => b - a));
  // The total counts all members found, well beyond the 20 of the page.
  expect(total).toBeGreaterThan(60);

  // A new sale counts at once.
  const { skuId } = office.db.stock[0]!;
  const bill = office.db.bills[0]!;
  // The order is reversed here, so this is the member who has spent the least.
  const last = (await list({ order_column: '3', order_type: '0' })).data[0];
  // The price is high enough for this one sale to lift her from the last place to the first.
  const line = { id: 'new', skuId, quantity: 1, tagPrice: 900000, price: 900000, isReturn: false };
  // The bill goes straight into the table, past any service that could update a stored sum. The
  // new order therefore has to come from the bills themselves.
  office.db.bills.push({ ...bill, id: 'new', state: 'settled', memberId: last.vip_id, lines: [line] });
  expect((await list({ order_column: '3', order_type: '1' })).data[0].vip_id).toBe(last.vip_id);
});

test('a typed code leads to the goods, whatever kind of code it is', async ({ office }) => {
  const sku = office.db.skus[100]!;
  const find = async (code: string) =>
    office.post('/api?method=keloBrelService.service.clothing.ClothingIdQueryProductInfoService', { clothing_id: code }, 'clerk');
  for (const code of [sku.id, sku.id.toLowerCase(), sku.barcode, sku.styleColorId, sku.styleId]) {
    // Only the style is compared, because a style's code doesn't tell which of its articles is
    // meant.
    expect((await find(code)).data, code).toMatchObject({ style_id: sku.styleId });
  }
  expect(await find('nothing')).toMatchObject({ success: false });
});

test('settings are read for the store first, then for the company', async ({ office }) => {
  // Store 101 gets a value of its own. Store 102 has none and so falls back to the company's '0'.
  office.db.parameters.push({ code: '5066', scopeId: '101', value: '1' });
  const read = async (param_code: string, ads_id: string) =>
    (
      await office.post(
        '/api?method=miraBillsService.archives.QuerySysParameterService',
        JSON.stringify({ dataJson: { v1: { param_code, ads_id } } }),
        'clerk',
      )
    ).data;
  expect([await read('5066', '101'), await read('5066', '102'), await read('1072', '3001')]).toEqual(['1', '0', '空']);
  // This setting must give the address of the running office, so it is compared with origin and
  // not with a fixed text.
  expect(await read('6001', '3001')).toBe(office.origin);
});

test('an old or weak password is told', async ({ office }) => {
  const check = () =>
    office.post(
      '/api?method=miraBillsArchivesService.archives.CheckPwdEffeAndFailReminDayService',
      JSON.stringify({ dataJson: {} }),
      'clerk',
    );
  const strength = async (password: string) => (await office.post('/Method', { method_id: 'BCG2', password }, 'clerk')).status;
  expect((await check()).success).toBe(true);
  // Ages the password of the first user, who has to be the clerk, as check calls in her name.
  office.db.users[0]!.passwordSetOn = '2020-01-01';
  expect(await check()).toMatchObject({ success: false, data: { v1: '1' } });

  // While the rule is off, a single character passes with status 1.
  expect(await strength('1')).toBe(1);
  office.db.parameters.find(({ code }) => code === '1088')!.value = '1';
  // With the rule on, six letters fail for want of a digit and five mixed characters for their
  // length. Six mixed characters pass.
  expect([await strength('abcdef'), await strength('abc12'), await strength('abc123')]).toEqual([0, 0, 1]);
});

test('a clerk reads her own store and those in which she helps out, and no other', async ({ office }) => {
  const page = { pageindex: '1', pagesize: '5' };
  // The fields that each service is sent besides the store, which canRead adds for every call.
  const asked: [service: string, keys: Fields][] = [
    [
      'keloBrelService.service.vip.VipCommonPoolQueryDepoterService',
      { ...page, query_type: '0', paramName: '', vip_state: '', order_type: '' },
    ],
    ['keloBrelService.service.vip.VipAllocateCountQueryService', page],
    ['com.kelo.app.service.quota.QueryClerkQuotaSumService', { role_id: '1', user_id: '3001', date: '1', department_id: '' }],
  ];
  for (const [service, keys] of asked) {
    const canRead = async (depot_id: string) =>
      (await office.post(`/api?method=${service}`, { ...keys, depot_id }, 'clerk')).success;
    // 101 is her own store, 102 the one where she helps out, and 103 has nothing to do with her.
    expect([await canRead('101'), await canRead('102'), await canRead('103')], service).toEqual([true, true, false]);
  }
});

test('whom a matter concerns is told of it once, and nobody of what she did herself', async ({ office }) => {
  const { db } = office;
  const [clerk, manager, inspector] = ['clerk', 'manager', 'supervisor'].map(
    (code) => db.users.find((one) => one.code === code)!.id,
  );
  // Remembers the records themselves, so that told can leave out the notifications that were there
  // before the call.
  const known = new Set(db.notifications);
  const told = () => db.notifications.filter((one) => !known.has(one)).map(({ userId, kind }) => [userId, kind]);
  const report = {
    user_id: inspector!,
    ch_item_id: db.patrolItems[0]!.id,
    department_id: '101',
    remark: '灯不亮',
    img_urls: 'a.jpg',
  };
  // The clerk is named twice, as the one to deal with the matter and among those to be told, and
  // the inspector names herself. The clerk must get one notification and the inspector none.
  const people = { proc_user_id: clerk!, send_user_id: [clerk, manager, inspector].join(), video_urls: '' };
  const save = '/api?method=MiraBrelService.patrol.SavePatrolQuestionFeedbackService';
  expect(await office.post(save, { ...report, ...people }, 'supervisor')).toMatchObject({ success: true });
  expect(told()).toEqual([
    [clerk, '10007'],
    [manager, '10008'],
  ]);
});
