import { filterPanel, FilterParts } from 'kit';
import { activity, birthdays, isShown, levels, points, range, sums } from '../../_filterGroups';

const { calendarWeek, calendarYear, ownPeriod, period, yesNo } = FilterParts;

/** The periods for the days on which a card begins and ends. They follow the calendar. */
const cardPeriods = () => ({
  本日: period('1'),
  本周: calendarWeek(),
  本月: period('3'),
  本年: calendarYear(),
  自定义时间段: ownPeriod,
});

/** The side filter of the member tab and the archive. */
export const page = filterPanel(() => [
  levels('vip_type_ids'),
  isShown('age') &&
    range('age', '年龄', { '20岁以下': '0,20', '20-30': '20,30', '30-40': '30,40', '40-50': '40,50', '50以上': '50,200' }),
  birthdays('birthday'),
  activity(),
  points('score'),
  sums('sellsum', '累计金额'),
  { code: 'have_coupon', name: '是否有券', items: yesNo },
  { code: 'sex', name: '性别', items: { 保密: '0', 男: '1', 女: '2' } },
  { code: 'vip_state', name: '是否有效', items: { 有效: '1', 失效: '0' } },
  isShown('activation_date') && range('activation_date', '生效日期', cardPeriods()),
  isShown('vip_lose_date') && range('vip_lose_date', '失效日期', cardPeriods()),
  isShown('buy_sums') && sums('buy_sums', '滚动年消费'),
  { code: 'binding_wechart', name: '绑定微信', items: { 未绑: '0', 已绑: '1' } },
]);
