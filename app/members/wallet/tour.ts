/*
 * Lists how the wallet pages are opened: by path, a title, parameters and for some the texts to
 * tap. Most parameters are functions of the database, so that the ids come from its present
 * records. One path can hold several named openings.
 */
import type { Openings, Records } from '../../../tools/tour';

/**
 * Gives the first record of store 101 with this type. If there is none, the result is undefined
 * despite the assertion, and reading an id from it throws.
 */
const recordOf = (db: Records, kind: string) => db.walletRecords.find(({ storeId, type }) => storeId === '101' && type === kind)!;

/** A member who has paid from her wallet. */
const holder = (db: Records) => ({ vip_id: recordOf(db, '1').memberId, viptype_id: '53' });

const payment = (db: Records) => ({
  pay_type: 'WXPAY',
  payinfos: {
    VIP_ID: holder(db).vip_id,
    DEPARTMENT_ID: '101',
    PAY_TYPE: 'WXPAY',
    PAY_TYPE_NAME: '微信支付',
    SCHEME_NAME: '新季充值礼',
    DETAIL_ID: '75022',
    PSUMS: 500,
    CHARGE_SUM: 550,
  },
});

export const openings: Openings = {
  'html/vip/purse/index': { title: '会员钱包', params: (db) => ({ ...holder(db), rightBtnText: '明细' }) },
  'html/vip/purse/waill_detail': [
    { name: 'purchases', title: '余额明细', params: holder },
    { name: 'top-ups', title: '余额明细', params: holder, taps: ['充值记录'] },
  ],
  'html/vip/purse/vipye_detail': {
    title: '订单详情',
    // Both ids belong to the same record, as find gives the first match each time.
    params: (db) => ({ p0670_id: recordOf(db, '1').billId, p1060_id: recordOf(db, '1').id }),
  },
  'html/vip/purse/top_up': { title: '订单详情', params: (db) => ({ p1060_id: recordOf(db, '0').id }) },
  'html/vip/purse/free_charge': { title: '自由充值', params: holder, taps: ['自定义'] },
  'html/vip/purse/topup_plan': { title: '充值方案', params: holder },
  'html/vip/purse/vip_alert': { params: { scheme_id: '7502' } },
  'html/vip/purse/pay_code': [
    { name: 'scan', title: '付款', params: payment },
    { name: 'QR code', title: '付款', params: payment, taps: ['二维码收款'] },
  ],
};
