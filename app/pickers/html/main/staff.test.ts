/*
 * Tests the pickers for clerks and for users through the same `core.Brel` calls that open them in
 * the app. `ask` starts a picker and returns its unfinished answer next to the frames to tap in,
 * so the answer is awaited only after the taps. The last test does without `ask`, because it needs
 * a callback inside the page to record each choice.
 */
import type { Frame } from '@playwright/test';
import { expect, reply, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const clerkService = 'MiraBrelService.Vip.QueryClerkListService';

/** Opens one of the two lists as another page of the app does. */
async function ask(phone: TestPhone, opener: 'chooseClerk' | 'chooseUser', options: object, user = 'supervisor') {
  const page = await phone.open('html/trial/openers', { user });
  // `evaluate` passes a single argument to the page, so the method's name and its options share an
  // array.
  const answer = page.evaluate(([name, given]) => core.Brel[name](given), [opener, options] as const);
  const list = await phone.page(opener === 'chooseClerk' ? 'html/main/choose_clerk_list' : 'html/main/choose_user_list');
  return { page, answer, list, window: await phone.page('base') };
}

async function search(list: Frame, text: string): Promise<void> {
  await typeIn(list.locator('.ipt'), text);
}

test('"all" are the clerks on the screen, and a search begins with none', async ({ phone }) => {
  const everybody = Array.from({ length: 40 }, (_, at) => ({ clerk_id: at, clerk_name: `导购${at}` }));
  // Replaces the backoffice's reply with 40 made-up clerks, filtered by the text that the page
  // sends as `check_name`.
  phone.answer(clerkService, (ask) => ask.page(everybody.filter((one) => one.clerk_name.includes(ask.text('check_name')))));
  const { answer, list, window } = await ask(phone, 'chooseClerk', { multi: '1' });
  const [count, all] = [window.locator('.foot-count'), window.locator('.tick')];
  await list.locator('.row').nth(2).click();
  await expect(count).toHaveText('1');
  await window.getByText('全选').click();
  const shown = await list.locator('.row').count();
  // Proves that only part of the 40 clerks is loaded; otherwise 全选 couldn't show the difference
  // between listed and existing clerks.
  expect(shown).toBeLessThan(40);
  await expect(count).toHaveText(String(shown));
  await search(list, '导购3');
  // The text fits 导购3 and 导购30 to 导购39, which makes 11 rows.
  await expect(list.locator('.row')).toHaveCount(11);
  await expect(count).toHaveText('0');
  await expect(all).not.toHaveClass(/checked/);
  // Row 2 is 导购31 and row 0 is 导购3. They are tapped in reverse, yet the answer reads '3,31', so it
  // follows the list and not the taps.
  for (const at of [2, 0]) await list.locator('.row').nth(at).click();
  await window.getByText('确定').click();
  expect(await answer).toMatchObject({ clerk_id: '3,31', clerk_names: ['导购3', '导购31'] });
});

test('members change their clerk only when the person says so', async ({ phone }) => {
  const { db } = phone.backoffice;
  // These are the backoffice's own objects, not copies, which is why their `clerkId` can be
  // compared at the end.
  const members = db.members.filter(({ storeId }) => storeId === '101').slice(0, 2);
  const options = { action: 'changeVipExtendClerk', vip_ids: members.map(({ id }) => id).join(), depot_id: '101' };
  const { answer, list } = await ask(phone, 'chooseClerk', options, 'manager');
  // The opener gave a `depot_id`, so there are no stores to choose from.
  await expect(list.getByText('店铺', { exact: true })).toBeHidden();
  const row = list.locator('.row').filter({ hasText: '沈佳慧' });
  await row.click();
  await reply(phone, '确定要将所选会员的专属导购更改为沈佳慧?', '取消');
  // After 取消 the page stays open with the row still marked, and tapping that row once more must
  // ask again.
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
        // One user is marked beforehand. 沈佳慧 makes two, the colleague from the head office three,
        // and removing 沈佳慧 leaves two: [2, 3, 2].
        const counts: number[] = [];
        core.VekApi.data('chooseGuests', [chosen]);
        void core.Brel.chooseUser({
          multi: '1',
          showFooterBtn: false,
          department_id: '101',
          choose_key: 'Guests',
          // `push` returns the new length, so the promise resolves at the third choice.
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
  // 沈佳慧 was marked under another tab, so she is removed by her entry among the picked ones.
  await list.locator('.picked > *').filter({ hasText: '沈佳慧' }).click();
  expect(await told).toEqual([2, 3, 2]);
});
