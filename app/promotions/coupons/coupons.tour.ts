/*
 * Gives the openings of the coupon pages for the tour, with a member taken from the records where
 * a page needs one.
 */
import type { Openings, Records } from '../../../tools/tour';

/**
 * The records must contain such a member; exactly 500 points aren't enough.
 */
const holder = ({ members }: Records) => members.find(({ storeId, points }) => storeId === '101' && points > 500)!;

export const openings: Openings = {
  'html/coupon/exchange': [
    { title: '积分换券' },
    {
      name: 'member',
      title: '积分换券',
      params: (db) => ({ vipListData: holder(db).cardNo }),
    },
  ],
  'html/coupon/vip_index': { title: '发优惠券' },
  'html/coupon/send_coupons': {
    title: '发优惠券',
    params: (db) => ({ vip_id: holder(db).id, vip_card: holder(db).cardNo }),
  },
  'html/coupon/coupon_success': { title: '操作成功' },
};
