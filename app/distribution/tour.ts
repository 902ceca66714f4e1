/*
 * Lists how each page of this part is opened for the tour: its title, params, user and the taps
 * that bring it into a certain state. Params that need ids from the sample data are functions of
 * the records, so they are worked out when the data exists. At the end every entry becomes a list
 * and gets its edition.
 */
import type { Openings, Records } from '../../tools/tour';

const user = 'manager';

/**
 * The sample data must hold a match. The assertion only quiets the compiler: without one, reading
 * billId or withdrawalId from the result throws.
 */
const commissionOf = (db: Records, which: (one: Records['commissions'][number]) => boolean) =>
  db.commissions.find((one) => one.ownerId === db.users[1]!.id && which(one))!;

/**
 * Takes the id and the role from the same commission, so that the two belong together. The sum is
 * a fixed text for the head of the page and isn't added up from the bills.
 */
const withdrawal = (db: Records) => {
  const { withdrawalId, role } = commissionOf(db, ({ billId, withdrawalId: id }) => billId === '570031' && id !== '');
  return { withdraw_id: withdrawalId, drp_role_code: role, withdraw_fsums: '2345.6' };
};

/**
 * Shared by both openings of card_pay_code, which differ only in the tap on the QR code.
 */
const payment = {
  pay_type: 'WXPAY',
  payinfos: {
    ICCARD_ID: '8800300001',
    ICCARD_NAME: '1000元',
    ICCARD_NUMS: 1,
    ICCARD_AMOUNT: 980,
    ICCARD_PSUMS: 980,
    PAY_TYPE: 'WXPAY',
    DEPARTMENT_ID: '101',
  },
};

/**
 * The key is the address of the page. A page with several states has an array, with a name for
 * each state. The list of referrers stays empty until a search, which is why its entry runs
 * doSearch with an empty key.
 */
const pages: Openings = {
  'html/kqf/apply': { title: '申请成为FC', params: { drp_role_code: 'FC' } },
  'html/kqf/choose_referrer': { title: '选择推荐人', params: { drp_role_code: 'FC' }, run: () => core.registry.doSearch('') },
  'html/kqf/apply_success': {},
  'html/kqf/fc_sy': [
    { name: 'expected', user, title: 'FC收益', params: { drp_role_code: 'FC' } },
    { name: 'withdrawable', user, title: 'FC佣金提现', params: { drp_role_code: 'FC', opType: '1' } },
    { name: 'applied for', user, title: 'FC收益', params: { drp_role_code: 'FC' }, taps: ['已申请'] },
  ],
  'html/kqf/bill_detail': [
    {
      name: 'goods',
      user,
      title: '单据详情',
      // Needs a bill of goods that is already withdrawn; the entry for a card below looks for
      // ofCard instead and adds a type.
      params: (db) => ({
        p0670_id: commissionOf(db, ({ withdrawalId, ofCard }) => withdrawalId !== '' && !ofCard).billId,
        role_code: 'FC',
      }),
    },
    {
      name: 'card',
      user,
      title: '单据详情',
      params: (db) => ({ p0670_id: commissionOf(db, ({ ofCard }) => ofCard).billId, role_code: 'FC', type: 1 }),
    },
  ],
  'html/kqf/fc_help': { title: '帮助' },
  'html/kqf/cash_apply': { user, title: '提现申请', params: { rightBtnText: '申请记录' } },
  'html/kqf/cash': [
    { name: 'open', user, title: '提现', params: { drp_role_code: 'FC' } },
    { name: 'frozen', user, title: '提现', params: { drp_role_code: 'FD' } },
  ],
  'html/kqf/cash_result': {
    title: '结果详情',
    params: { withdraw: { trade_channel: '招商银行', account_number: '6214835710923408' }, cash_number: '1016.96' },
  },
  'html/kqf/apply_record': { user, title: '申请记录' },
  'html/kqf/record_detail': { user, title: '申请记录详情', params: withdrawal },
  'html/kqf/bank_card': { title: '选择银行卡', params: { trade_id: '8601', rightBtnIcon: 'icon-add' } },
  'html/kqf/insert_bank_card': [
    { name: 'add', title: '添加银行卡' },
    { name: 'edit', title: '修改银行卡', params: { id: '8601' } },
  ],
  'html/kqf/choose_bank': { title: '选择银行' },
  'html/kqf/the_card_plan': { title: '储值卡方案' },
  'html/kqf/my_card_plan_detail': {
    title: '购买储值卡',
    params: ({ cardPlans: [plan] }) => ({ plan_id: plan!.id, headtitle: plan!.title, date: `${plan!.begin}~${plan!.end}` }),
  },
  'html/kqf/card_pay_code': [
    { name: 'scan', title: '付款', params: payment },
    { name: 'QR code', title: '付款', params: payment, taps: ['二维码收款'] },
  ],
  'html/kqf/the_cards': { title: '储值卡', params: { rightBtnText: '我的储值' } },
  'html/kqf/my_card': { user, title: '我的储值', params: { rightBtnText: '储值明细', objs: { AMOUNT: 5200, NUM: 4 } } },
  'html/kqf/my_the_card': { user, title: '我的储值卡' },
  'html/kqf/the_card_detail': { user, title: '储值明细' },
  'html/kqf/apply_black_card': { title: '申请退卡', params: { TheJe: '500' } },
};

/**
 * flat() lets a single opening and an array go the same way: cash gives two openings,
 * apply_success one with just the edition. The edition comes before the spread, so an entry could
 * set its own.
 */
export const openings: Openings = Object.fromEntries(
  Object.entries(pages).map(([address, opened]) => [
    address,
    [opened].flat().map((one) => ({ edition: 'kqf' as const, ...one })),
  ]),
);
