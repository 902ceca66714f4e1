/*
 * Registers the common table of message types with `Brel.MsgMenu`: name, remark, page and icon by
 * id, and for some types also parameters and a colour. The tables of the editions change entries
 * by the same ids, and one of them reads the parameters of 1003, so this registration has to run
 * before theirs.
 */
import { Brel, Dates } from 'core';

const ownWindow = (page: string) => `widget://html/${page}.html`;

/**
 * The first and last day of the current month as "MM-dd". They are functions, because the app may stay open while the month
 * ends.
 */
const firstDay = () => Dates.getCurMonthRange(new Date()).start.slice(5);
/**
 * Dropping five characters removes the year and its hyphen: "2026-02-28" becomes "02-28".
 */
const lastDay = () => Dates.getCurMonthRange(new Date()).end.slice(5);

// JavaScript enumerates integer-like keys in ascending order, so 1010 comes between 1009 and 1012
// although it is written last. The order of the lines here carries no meaning.
Brel.MsgMenu.register({
  '1002': ['月指标完成', '查看每月指标完成情况', 'html/target_month', 'icon-ec26'],
  '1003': [
    '本月生日会员',
    '本月生日会员',
    ownWindow('msg/vip_month_birth'),
    'icon-ec22',
    { hide_birth: '1', birthday_beg: firstDay, birthday_end: lastDay },
  ],
  '1006': ['365服务会员', '365服务维护任务的会员', ownWindow('msg/365vip'), 'icon-ec23'],
  '1007': ['返单计划会员', '待审批返单计划', ownWindow('msg/choose_plan_sp'), 'icon-ec24'],
  '1008': ['新品', '新品推荐，找亮点', 'html/style/style_new', 'icon-f712'],
  '1009': ['感动计划会员', '待审批感动计划', ownWindow('msg/gd_plan'), 'icon-ec25'],
  '1012': ['学习任务', '最新的学习任务', 'html/study/task_list', 'icon-eb43'],
  '1013': ['计划巡店整改任务', '巡店检查发现有需要整改的项', 'html/check_depot/recheck_list', 'icon-ec48', { check_type: '0' }],
  '1014': ['计划巡店整改审核', '店铺已整改待核实', 'html/check_depot/recheck_list', 'icon-ec50', { check_type: '1' }],
  '1015': ['自由巡店整改任务', '待整改问题', 'html/check_depot/inspect_list', 'icon-ec49', { query_type: '0' }],
  '1016': ['自由巡店消息', '未查看巡查问题', 'html/check_depot/inspect_list', 'icon-ec52', { query_type: '1' }],
  '1017': [
    '会员归属店铺转移记录',
    '近7天的会员归属店铺转移记录',
    'html/vip/vip_transfer',
    'icon-ee48',
    {},
    'rgba(209, 177, 178, 1)',
  ],
  '1018': ['1分钟任务卡', '1分钟任务卡', 'html/task/task_card', 'icon-eb43'],
  '1019': ['商场活动通知', '商场活动审批通过通知', 'html/promotion/mall/list', 'icon-f912'],
  '1020': [
    '线上测试',
    '线上测试',
    'html/study/online_test',
    'icon-eb43',
    { rightBtnIcon: [{ icon: 'icon-eb27', val: 'state_filter', type: '0', text: '待完成' }] },
  ],
  '1010': ['会员维护任务', '最新的会员维护任务', 'html/task/list', 'icon-ee31'],
});
