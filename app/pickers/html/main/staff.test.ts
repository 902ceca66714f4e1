import type { Frame } from '@playwright/test';
import { Refusal } from '../../../../backoffice';
import { expect, reply, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const clerkService = 'MiraBrelService.Vip.QueryClerkListService';

/** Opens one of the two lists as another page of the app does. */
async function ask(phone: TestPhone, opener: 'chooseClerk' | 'chooseUser', options: object, user = 'supervisor') {
  const page = await phone.open('html/trial/openers', { user });
  const answer = page.evaluate(([name, given]) => core.Brel[name](given), [opener, options] as const);
  const list = await phone.page(opener === 'chooseClerk' ? 'html/main/choose_clerk_list' : 'html/main/choose_user_list');
  return { page, answer, list, window: await phone.page('base') };
}

async function search(list: Frame, text: string): Promise<void> {
  await typeIn(list.locator('.ipt'), text);
}

test('clerks are looked up one after the other, and all that were chosen are answered', async ({ phone }) => {
  const [first, second, third] = phone.backoffice.db.users.filter(({ storeId, enabled }) => storeId === '102' && enabled);
  const { answer, list, window } = await ask(phone, 'chooseClerk', { multi: 1 });
  for (const { jobNo, name } of [first, second, third]) {
    await search(list, jobNo);
    await expect(list.locator('.row')).toHaveCount(1);
    await list.locator('.row').getByText(name).click();
  }
  await expect(list.locator('.picked > *')).toHaveText([third, second, first].map(({ name }) => name));
  await list.locator('.picked > *').filter({ hasText: second.name }).click();
  await expect(window.locator('.foot-count')).toHaveText('2');
  await window.getByText('确定').click();
  expect(await answer).toMatchObject({ clerk_id: `${third.id},${first.id}`, clerk_names: [third.name, first.name] });
});

test('"all" takes also those to whom nobody has scrolled', async ({ phone }) => {
  let isBroken = false;
  const everybody = Array.from({ length: 1234 }, (_, at) => ({ clerk_id: at, clerk_name: `导购${at}` }));
  phone.answer(clerkService, (ask) => {
    if (isBroken) throw new Refusal('网络繁忙');
    return ask.page(everybody);
  });
  const { answer, list, window } = await ask(phone, 'chooseClerk', { multi: '1' });
  await list.locator('.row').nth(2).click();
  isBroken = true;
  await window.getByText('全选').click();
  await expect(phone.top.getByText('网络繁忙')).toBeVisible();
  await expect(window.locator('.tick')).not.toHaveClass(/checked/);
  isBroken = false;
  // A second tap right after the first would count as a part of it.
  await phone.top.waitForTimeout(300);
  await window.getByText('全选').click();
  await expect(window.locator('.foot-count')).toHaveText('1234');
  await list.locator('.row').nth(2).click();
  await expect(window.locator('.tick')).not.toHaveClass(/checked/);
  await window.getByText('确定').click();
  expect((await answer)!.clerk_id.split(',')).toEqual(
    everybody.map(({ clerk_id }) => String(clerk_id)).filter((id) => id !== '2'),
  );
});

test('members change their clerk only when the person says so', async ({ phone }) => {
  const { db } = phone.backoffice;
  const members = db.members.filter(({ storeId }) => storeId === '101').slice(0, 2);
  const options = { action: 'changeVipExtendClerk', vip_ids: members.map(({ id }) => id).join(), depot_id: '101' };
  const { answer, list } = await ask(phone, 'chooseClerk', options, 'manager');
  await expect(list.getByText('店铺', { exact: true })).toBeHidden();
  const row = list.locator('.row').filter({ hasText: '沈佳慧' });
  await row.click();
  await reply(phone, '确定要将所选会员的专属导购更改为沈佳慧?', '取消');
  await expect(row).toHaveClass(/checked/);
  expect(phone.requests('MiraBrelService.Vip.UpdateVipExtendClerkService')).toEqual([]);
  await row.click();
  await reply(phone, '确定要将所选会员的专属导购更改为沈佳慧?');
  const manager = db.users.find(({ code }) => code === 'manager')!;
  expect(await answer).toMatchObject({ clerk_id: manager.id });
  expect(members.map(({ clerkId }) => clerkId)).toEqual([manager.id, manager.id]);
});

test('colleagues are chosen from a range, and the opener can follow each choice', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await phone.open('html/trial/openers', { user: 'supervisor' });
  const office = db.users.find(({ code }) => code === 'office')!;
  const clerk = db.users.find(({ code }) => code === 'clerk')!;
  const told = page.evaluate(
    (chosen) =>
      new Promise((resolve) => {
        const counts: number[] = [];
        core.VekApi.data('chooseGuests', [chosen]);
        void core.Brel.chooseUser({
          multi: '1',
          showFooterBtn: false,
          department_id: '101',
          choose_key: 'Guests',
          onSingleUserChoose: (_: unknown, all: unknown[]) => counts.push(all.length) === 3 && resolve(counts),
        });
      }),
    { user_id: clerk.id },
  );
  const list = await phone.page('html/main/choose_user_list');
  await expect(list.locator('.row.checked')).toHaveText(/林静怡（clerk）/);
  await list.getByText('沈佳慧').click();
  await list.getByText('总部').click();
  await list.getByText(office.name).click();
  await list.locator('.picked > *').filter({ hasText: '沈佳慧' }).click();
  expect(await told).toEqual([2, 3, 2]);
});
