import { changePage } from 'core';
import { FilterParts } from 'kit';
import { birthdays, buyingPeriods, isShown, levels, points, range, sums } from '../../_filterGroups';
import type { page } from './vip_filter';

const { ownPeriod, yesNo } = FilterParts;

/** This edition's lists take other keys, and can't be asked for those who have bought nothing in a period. */
changePage<typeof page>({
  getGroups: () => [
    { code: 'bindWechart', name: '微信会员', items: yesNo },
    levels('vipTypeIds'),
    isShown('active') && { ...range('lastconsume', '活跃度', { ...buyingPeriods(), 自定义时间段: ownPeriod }), buyersOnly: '1' },
    birthdays('birthdayDate'),
    isShown('sellsum') && sums('sellsum', '消费金额'),
    isShown('lastYearSum') && sums('lastYearSum', '去年消费'),
    isShown('newYearSum') && sums('newYearSum', '今年消费'),
    points('scoreRange'),
    isShown('have_coupon') && { code: 'haveCoupon', name: '是否有券', items: yesNo },
  ],
});
