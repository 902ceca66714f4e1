/*
 * Checks the earnings pages against answers with chosen numbers: how sums are cut, how commissions
 * are grouped into blocks, and how returns are listed. The first two tests replace single services
 * and launch the page anew for each case, while the bills themselves still come from the back
 * office.
 */
import { expect, test } from '../../../tools/testing';
import { edition } from '../fixture';

const service = 'MiraBrelService.commission';
const opening = { edition, user: 'manager', title: 'FC收益', params: { drp_role_code: 'FC' } };

test('sums are cut, never rounded up, and lose no cent', async ({ phone }) => {
  let sums: object;
  // The function reads `sums` at the time of the request, so each turn of the loop gets its own
  // numbers.
  phone.answer(`${service}.QueryIdentityEarningService`, () => sums);
  // From 10000 on the unit is 万元: 11500 gives 1.15, and 123456 gives 12.3 with one decimal.
  // Cutting goes downwards, so -3.456 becomes -3.46.
  for (const [given, shown] of [
    [
      [19.99, 11500, 123456],
      ['19.99元', '1.15万元', '12.3万元'],
    ],
    [
      [9999.999, -3.456, 0],
      ['9999.99元', '-3.46元', '0元'],
    ],
  ] as const) {
    const [FUTURE, WITHDRAW, TOTAL] = given;
    sums = { FUTURE, WITHDRAW, TOTAL };
    const page = await phone.opened('html/kqf/fc_sy', () => phone.launch('html/kqf/fc_sy', opening));
    await expect(page.locator('.record .figure')).toHaveText([...shown]);
  }
});

test('a breakdown keeps each role’s block, and a sold card has no service', async ({ phone }) => {
  const share = (DRP_ROLE_CODE: string, COMMISSION_TYPE: string, more: object) => ({
    DRP_ROLE_CODE,
    COMMISSION_TYPE,
    TOTAL_SUM: 100,
    COMMISSION_RATE: 1.5,
    NAME: '崔蕾',
    COMMISSION: 1.5,
    ...more,
  });
  // The two FCP shares have different bases, so both lines stay, but the later amount 7 replaces
  // 1. The unknown role XYZ must not appear at all.
  const shares = () => [
    share('FC', '0', {}),
    share('FD', '1', { COMMISSION: 2.999 }),
    share('FCP', '0', { FCP_COMM: 1 }),
    share('FCP', '1', { FCP_COMM: 7 }),
    share('XYZ', '0', {}),
  ];
  // Both services give the same shares, so a difference between the two bills can only come from
  // the page.
  phone.answer(`${service}.QueryRetailCommissionService`, shares);
  phone.answer(`${service}.QueryCardRetailCommService`, shares);
  const { commissions } = phone.backoffice.db;
  for (const ofCard of [false, true]) {
    const { billId: p0670_id } = commissions.find((one) => one.ownerId === '3002' && one.ofCard === ofCard)!;
    const params = { p0670_id, role_code: 'FC', type: ofCard ? '1' : '' };
    const page = await phone.opened('html/kqf/bill_detail', () =>
      phone.launch('html/kqf/bill_detail', { ...opening, title: '单据详情', params }),
    );
    const blocks = [
      /FC服务佣金\s*1.5\s*实销金额\(100\)\*1.5%/,
      /流量佣金\s*2.99/,
      /FCP佣金\s*7\s*FC服务佣金[^]*FC流量佣金/,
      /SMB佣金\s*无/,
    ];
    // The block of the service commission comes first and is the one that a sold card lacks.
    await expect(page.locator('.shares .card')).toHaveText(ofCard ? blocks.slice(1) : blocks);
    await expect(page.locator('.goods .row').first()).toBeVisible({ visible: !ofCard });
  }
});

test('what came back stands under its sale, and has a page of its own', async ({ phone }) => {
  const page = await phone.open('html/kqf/fc_sy', opening);
  const exchange = page.locator('.row.later');
  await expect(exchange.first()).toContainText('换');
  await exchange.first().click();
  await expect((await phone.page('html/kqf/bill_detail')).locator('.record')).toContainText('绍兴柯桥店');
});
