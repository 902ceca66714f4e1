/*
 * Puts together the groups of a filter panel for members, depending on the opener's parameters and
 * on who is logged in. The list handed to `filterPanel` mixes finished groups, functions that
 * fetch a group when called, and `false` where a condition fails.
 */
import { isStoreUser, Lang, mayManage } from 'core';
import { filterPanel, FilterParts, type FilterValue } from 'kit';

const { params } = device.page;
const { amounts, cardTypes, lastDays, ownPeriod, period, yesNo } = FilterParts;

/**
 * Both 1 and '1' hide a group, so `hide_birth: 1` removes 生日.
 */
const isHidden = (group: string) => String(params[`hide_${group}`]) === '1';
/**
 * A copy with one more step, because `amounts` is shared and must not be changed here.
 */
const sums = { ...amounts, '5000以上': '5000' };

/** Finds members who have bought something in a period ("1"), or who haven't ("0"). */
const buying = (active_if_buy: '0' | '1', period: FilterValue): FilterValue => ({ ...period, ex_attr: { active_if_buy } });

/** Asks which members a list shows. */
export const page = filterPanel(() => {
  const exclusive = { code: 'ifExtend', name: '专属会员', items: yesNo };
  // Users of a store get 专属会员 at once. For others a function stands in its place, since
  // `mayManage` answers later, and it yields `false` for those who don't manage.
  return [
    { code: 'isWechatVip', name: '微信会员', items: yesNo },
    isStoreUser() && { code: 'selfExtend', name: '我的会员', items: yesNo },
    isStoreUser() ? exclusive : () => mayManage().then((isManager) => isManager && exclusive),
    !isHidden('card_type_id') && (() => cardTypes('card_type_id', params.depot_filters)),
    !isHidden('active') && {
      code: 'active',
      name: '活跃度',
      type: 'range',
      items: {
        三个月内有消费: buying('1', { value: lastDays(90) }),
        半年内有消费: buying('1', { value: lastDays(180) }),
        一年内有消费: buying('1', { value: lastDays(365) }),
        半年内无消费: buying('0', { value: lastDays(180) }),
        一年内无消费: buying('0', { value: lastDays(365) }),
        自定义时间段: ownPeriod,
      },
    },
    !isHidden('birth') && {
      code: 'birth',
      name: '生日',
      type: 'range',
      items: { 近30天生日: lastDays(30), 自定义时间段: ownPeriod },
    },
    !isHidden('score') && { code: 'score', name: `可用${Lang.get('JI_FEN')}`, type: 'range', items: sums },
    { code: 'retail_sums', name: '累计金额', type: 'range', items: sums },
    { code: 'ifDiscount', name: '是否有券', items: yesNo },
    String(params.show_care) === '1' && {
      code: 'wh',
      name: '维护时间',
      type: 'range',
      items: { 今日: period('1'), 本周: period('2'), 本月: period('3'), 自定义时间段: ownPeriod },
    },
  ];
});
