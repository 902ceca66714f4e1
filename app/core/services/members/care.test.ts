import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('care is recorded member by member; after a failure the rest can be saved without the first again', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [first, second, third] = db.members.filter(({ storeId }) => storeId === '101').map(({ id }) => id);
  const before = db.careRecords.length;
  const page = await phone.open('html/trial/hello');
  const record = (vip_id: string) =>
    page.evaluate(
      (ids) =>
        new Promise<any>((resolve) => {
          const saved: string[] = [];
          const fields = { vip_id: ids, wh_type: '2', wh_content: '新品到店' };
          void core.Brel.vip.addConcern(
            fields,
            () => resolve({ saved }),
            (left) => resolve({ saved, left }),
            (id) => saved.push(id),
          );
        }),
      vip_id,
    );
  const member = db.members.find(({ id }) => id === second)!;
  member.id = 'gone';
  expect(await record([first, second, third].join())).toEqual({ saved: [first], left: `${second},${third}` });
  member.id = second!;
  expect(await record(`${second},${third}`)).toEqual({ saved: [second, third] });
  expect(db.careRecords.slice(before)).toMatchObject(
    [first, second, third].map((memberId) => ({ memberId, clerkId: '3001', way: '2' })),
  );
  expect(await page.evaluate(() => core.Brel.vip.addConcern({ vip_id: '' }))).toBe(false);

  // An empty reply doesn't confirm that the record was saved.
  phone.answer('MiraBrelService.Vip.SaveVipCareRecordService', () => new Response('{}'));
  expect(await record(first!)).toEqual({ saved: [], left: first });
});

test('a task shows its members by what is to be done, and pages hear of each change', async ({ phone }) => {
  const { db } = phone.backoffice;
  const running = db.taskMembers[0]!;
  const memberOf = ({ memberId }: typeof running) => db.members.find(({ id }) => id === memberId)!;
  const mine = db.taskMembers.filter((row) => row.taskId === running.taskId && memberOf(row).storeId === '101');
  for (const [at, row] of mine.entries()) {
    row.state = at % 3 === 1 ? '2' : '0';
    memberOf(row).clerkId = at % 3 ? '3001' : '';
  }
  const page = await phone.open('html/trial/hello');
  const list = (query_type: string) =>
    page.evaluate(
      async ([task_id, type]) =>
        (await core.Brel.task.getTaskVipList({ task_id, query_type: type, depot_ids: '101' })).data.TOTAL,
      [running.taskId, query_type] as const,
    );
  const count = (wanted: (row: (typeof mine)[0]) => boolean) => mine.filter(wanted).length;
  expect([await list('-1'), await list('1'), await list('2'), await list('-2')]).toEqual([
    mine.length,
    count(({ state }) => state !== '2'),
    count(({ state }) => state === '2'),
    count((row) => !memberOf(row).clerkId),
  ]);

  const heard = page.evaluate(
    (id) => new Promise((resolve) => device.events.on(`onTaskVipStateChange_${id}`, () => resolve(true))),
    running.taskId,
  );
  const { vip_id, bad } = await page.evaluate(async (task_id) => {
    const { data } = await core.Brel.task.getTaskVipList({ task_id, query_type: '1', depot_ids: '101' });
    const { success } = await core.Brel.task.updateState({ task_id, state: '7' });
    await core.Brel.task.updateState({ task_id, state: '2', vip_id: data.data[0].vip_id });
    return { vip_id: data.data[0].vip_id, bad: success };
  }, running.taskId);
  expect(bad).toBe(false);
  expect(await heard).toBe(true);
  expect(mine.find(({ memberId }) => memberId === vip_id)!.state).toBe('2');
});

test('a contact is told to the page that asked for it, and earns gold once a day', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await phone.open('html/trial/hello');
  const contact = () => page.evaluate(async () => core.sendVipSms('70001,70002', '139,138', null, { task_id: '7', vips: 'x' }));
  const sendDone = () => page.evaluate(() => device.events.send('onSendSmsDone', { data: { maintain_content: '您好' } }));
  const opened = () => expect.poll(() => phone.windows()).toEqual(['test', 'choose_sms_template']);

  const left = contact();
  await opened();
  await page.evaluate(() => device.windows.close('choose_sms_template'));
  expect(await left).toBeUndefined();
  await sendDone();

  for (const time of [1, 2]) {
    const made = contact();
    await opened();
    await sendDone();
    expect(await made).toEqual({ maintain_content: '您好' });
    await expect.poll(() => phone.requests('mira-service-mobile/api/mobile/getgoldreward/get')).toHaveLength(time);
    await expect.poll(() => phone.windows()).toEqual(['test']);
  }
  expect(db.gold.filter(({ reason }) => reason === '1011')).toMatchObject([{ userId: '3001', change: 5 }]);
  expect(await page.evaluate(() => device.windows.frameNames())).toEqual(['test_gold_award']);
});

test('a member is found by id, card or mobile', async ({ phone }) => {
  const member = phone.backoffice.db.members[0]!;
  const page = await phone.open('html/trial/hello');
  for (const query of [{ vip_id: member.id }, { query_value: member.cardNo }, JSON.stringify({ query_value: member.mobile })]) {
    expect(await page.evaluate((asked) => core.Brel.vip.getVipInfoV3(asked), query)).toMatchObject({ vip_id: member.id });
  }
  expect(phone.requests('miraBillsVipService.vip.archives.QueryVipInforByUniversalProperties')[0]).not.toHaveProperty('vip_id');
  const told = await page.evaluate(
    () => new Promise((resolve) => void core.Brel.vip.getVipInfo({ vip_id: '0' }, (...answer) => resolve(answer))),
  );
  expect(told).toEqual([false, '没有找到该会员']);
});
