/*
 * Runs three journeys through the pool's pages, each in the editions base and vuq: giving members
 * to a clerk, deciding on applications, and moving or unbinding a clerk's members. The steps go
 * through the pages, while phone.backoffice.db serves to prepare data, to work out expected
 * numbers and to check the outcome. Several windows stay open at once, so a test can act in one
 * and watch another follow.
 */
import type { Frame } from '@playwright/test';
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { idsIn, openAllocation, rowIn } from './fixture';

const clerk = '林静怡';

/**
 * The ! assumes that the id exists in the back office.
 */
const member = (phone: TestPhone, id: string) => phone.backoffice.db.members.find((one) => one.id === id)!;

/** How many members a clerk has, as the page of the store's clerks shows it. */
async function countOf(allocation: Frame, name: string): Promise<number> {
  // Leaves the page on this second tab, so a caller who needs the pool afterwards has to tap the
  // first tab again.
  await allocation.getByText('已分配会员').click();
  const row = allocation.locator('#assigned .row', { hasText: name });
  // parseInt reads the leading number and drops the words after it, so "12 位会员" gives 12.
  return parseInt((await row.locator('.row-line').textContent())!.trim());
}

for (const edition of ['base', 'vuq']) {
  const open = { edition, user: 'manager' };

  test(`${edition}: members of the pool are given to a clerk, who finds them in the member tab`, async ({ phone }) => {
    const allocation = await openAllocation(phone, edition);
    const before = await countOf(allocation, clerk);
    await allocation.locator('.vektab').first().click();
    const [first, second] = await idsIn(allocation, '#pool');
    // Counted before any member is given away. The pool is made up of the members of store 101 who
    // have no clerk.
    const total = phone.backoffice.db.members.filter(({ storeId, clerkId }) => storeId === '101' && !clerkId).length;
    // Nothing is ticked yet, so the button must answer with a toast instead of opening the page of
    // clerks.
    await allocation.getByText('下一步').click();
    await phone.expectToast('请先选择会员');
    for (const id of [first!, second!]) await rowIn(allocation, id).click();
    const clerks = await phone.opened('html/vip/vip_fpdg', () => allocation.getByText('下一步（2）').click());
    await expect(clerks.locator('#personNumber')).toHaveText('2');
    await clerks.locator('.row', { hasText: clerk }).click();
    await phone.expectToast('分配成功');

    await expect(rowIn(allocation, first!)).toHaveCount(0);
    // The bare label shows that no tick is left. It needs exact, because 下一步 is also a part of the
    // label with a count.
    await expect(allocation.getByText('下一步', { exact: true })).toBeVisible();
    await allocation.getByText('全选').click();
    // Two members have left the pool, so with a total of 30 the button would show 28.
    await expect(allocation.getByText(`下一步（${total - 2}）`)).toBeVisible();
    expect(await countOf(allocation, clerk)).toBe(before + 2);

    const tab = await phone.open('html/index_vip', { edition, title: '会员' });
    await typeIn(tab.locator('.ipt').first(), member(phone, second!).mobile);
    // This passes just when a single row is left, so the search must find this member and nobody
    // else.
    await expect(tab.locator('.list .row')).toHaveAttribute('vip_id', second!);
  });

  test(`${edition}: of two members for whom a clerk applies, the manager gives her one`, async ({ phone }) => {
    const { db } = phone.backoffice;
    // Emptied, so that the counts below come from this test's own applications.
    db.poolApplications.length = 0;
    const pool = await phone.open('html/vip/vip_sq', { edition, title: '会员申请' });
    const [first, second, third] = await idsIn(pool, '#pool');
    for (const id of [first!, second!]) {
      await tapAgain(rowIn(pool, id).getByText('申请', { exact: true }));
      await phone.expectToast('申请成功');
      await expect(rowIn(pool, id)).toHaveCount(0);
    }
    // Meanwhile the clerk has applied for this member on another phone.
    db.poolApplications.push({ id: '1', memberId: third!, clerkId: '3001', state: '0' });
    // The page still lists the third member, because the application was put into the data behind
    // its back.
    await tapAgain(rowIn(pool, third!).getByText('申请', { exact: true }));
    await phone.expectToast('您已申请该会员');
    // The refused attempt added nothing, so pop removes the entry pushed above. Left in, it would
    // make the count 3 instead of 2.
    db.poolApplications.pop();
    await pool.getByText('申请记录').click();
    await expect(pool.locator('#applied .row')).toHaveCount(2);

    const allocation = await openAllocation(phone, edition);
    await allocation.getByText('审批申请').click();
    const waiting = allocation.locator('#applying .row', { hasText: clerk });
    await expect(waiting.locator('.figure')).toHaveText('2');
    const applications = await phone.opened('html/vip/vip_sp_huiyuan', () => waiting.click());
    await rowIn(applications, first!).getByText('同意').click();
    await expect(rowIn(applications, first!)).toHaveCount(0);
    // Read in the allocation window below, so it also checks that the decision reached that page
    // and reloaded its applicants.
    await expect(waiting.locator('.figure')).toHaveText('1');
    await rowIn(applications, second!).getByText('拒绝').click();
    await expect(applications.getByText('暂无数据')).toBeVisible();
    await expect(allocation.locator('#applying').getByText('暂无数据')).toBeAttached();
    // Consent gives the first member to clerk 3001; refusal leaves the second with an empty
    // clerkId, still in the pool.
    expect([first!, second!].map((id) => member(phone, id).clerkId)).toEqual(['3001', '']);
  });

  test(`${edition}: a clerk's members go to another clerk, and one back to the pool`, async ({ phone }) => {
    const { db } = phone.backoffice;
    const allocation = await openAllocation(phone, edition);
    await allocation.getByText('已分配会员').click();
    const row = allocation.locator('#assigned .row', { hasText: clerk });
    const before = parseInt((await row.locator('.row-line').textContent())!.trim());
    const transfer = await phone.opened('html/vip/vip_fenpei_detail', () => row.getByText('转移').click());
    const [first, second] = await idsIn(transfer, '.list');
    for (const id of [first!, second!]) await rowIn(transfer, id).click();
    // The bracket is left open on purpose: it matches 转移（2） as well as the vuq label, which goes
    // on with a slash and the total.
    const clerks = await phone.opened('html/main/choose_clerk_list', () => transfer.getByText('转移（2').click());
    await clerks.locator('.row', { hasText: '沈佳慧' }).click();
    await reply(phone, '确定要将所选2位会员的专属导购更改为沈佳慧[manager]?', '立刻转移');
    await phone.expectToast('会员转移成功');
    await expect(rowIn(transfer, first!)).toHaveCount(0);
    // The row belongs to the window below, which learns of the transfer through the event it named
    // when it opened this one.
    await expect(row).toContainText(`${before - 2} 位会员`);
    await phone.back();

    // A tap on the row, not on its 转移 button, opens the same page for unbinding.
    const detail = await phone.opened('html/vip/vip_fenpei_detail', () => row.click());
    const [third] = await idsIn(detail, '.list');
    await rowIn(detail, third!).getByText('解绑').click();
    await reply(phone, '是否确定解绑会员？');
    await phone.expectToast('解绑成功');
    // Two members were transferred and one unbound, which makes three fewer than at the start.
    await expect(row).toContainText(`${before - 3} 位会员`);
    await phone.back();
    // The page is still on the second tab, and the unbound member has to turn up in the pool
    // again.
    await allocation.locator('.vektab').first().click();
    await typeIn(allocation.locator('.ipt'), db.members.find(({ id }) => id === third)!.name);
    await expect(rowIn(allocation, third!)).toBeVisible();

    // Unbinding goes to the same service, so the first request is picked, which is the transfer.
    const [moved] = phone.requests('keloBrelService.service.vip.VipCommonPoolByclerkerUpdateService');
    // Matches a part of the request, since base also sends a search_key and vuq doesn't.
    expect(moved).toMatchObject({
      old_clerk_id: '3001',
      vip_id: `${first},${second}`,
      new_clerk_id: '3002',
      new_clerk_name: '沈佳慧[manager]',
      op_type: '1',
    });
    const page = await phone.open('html/vip/index', { ...open, title: '会员详情', params: { vip_id: first } });
    await expect(page.getByText('沈佳慧').first()).toBeVisible();
  });
}
