/*
 * Lists, for pages under `html/clerk`, how a tour opens each of them: one opening or an array of
 * several, with title, user and parameters. Some parameters are computed from the data the
 * function is handed.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/clerk/my_grades': [
    { title: '我的等级' },
    { name: 'bound', title: '我的金币', user: 'manager', edition: 'jov', params: { rightBtnText: '金币明细' } },
  ],
  'html/clerk/my_grades_history': { title: '金币明细', params: { nums: '328' } },
  'html/clerk/bind_vip': {
    title: '绑定会员卡号',
    // The field is filled first, because `doSearch` is called without arguments.
    run: () => {
      const { $, Vek } = (window as any).core;
      $('.ipt').val('王');
      Vek.eval('doSearch')();
    },
  },
  'html/clerk/attendance_book': [{ title: '每日签到' }, { name: 'jov', edition: 'jov', title: '每日签到', user: 'manager' }],
  'html/clerk/attendance_rules': { title: '签到规则' },
  'html/clerk/attendance_success': { params: { data: 2 } },
  'html/clerk/my_grades_conversion': { title: '金币兑换', params: { rightBtnText: '兑换记录' } },
  'html/clerk/conversion_shop_details': {
    title: '商品详情',
    // `style_id` takes the prize's own `id`, while `id` takes its `entryId`. With no prizes this
    // throws.
    params: ({ prizes: [prize] }) => ({ style_id: prize!.id, id: prize!.entryId }),
  },
  'html/clerk/conversion_shop_buy': {
    title: '提交订单',
    user: 'manager',
    params: ({ prizes: [prize] }) => ({ style_id: prize!.id, id: prize!.entryId }),
  },
  'html/clerk/add_clerk_address': {
    title: '添加收货地址',
    params: {
      cnee: '林静怡',
      cnee_tel: '13800000000',
      cnee_province: '广西壮族自治区',
      cnee_city: '南宁市',
      cnee_area: '宾阳县',
      cnee_addr: '永武街8号',
    },
  },
  'html/clerk/clerk_conversion_history': { title: '兑换记录', user: 'manager' },
  'html/clerk/clerk_conversion_details': {
    title: '订单详情',
    user: 'manager',
    // User 3002 needs at least one shipped order; otherwise `find` gives undefined and reading
    // `no` throws.
    params: ({ prizeOrders }) => ({ id: prizeOrders.find(({ userId, shipped }) => userId === '3002' && shipped)!.no }),
  },
};
