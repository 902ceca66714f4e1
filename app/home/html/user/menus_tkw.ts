import { Menu, type MenuItem } from 'core';
import { glyph, look } from './_looks';

/** The tiles of this edition have their own pictures. */
const picture = (name: string) => ({ iconImage: `css/home/images_tkw/${name}.png`, iconColor: '#CAB47B' });
const own = (name: string, iconClass = 'icon-ed59') => ({ ...picture(name), iconClass });
const panel = look('zhibo', 'icon-ea51');

Menu.register({
  // Figures on the home tab: granted like menus, never shown as tiles
  C1CC0077: ['首页综合指标', panel, 'analysis_colligation_sales', 'html/analysis/colligation_sales', { title: '首页综合指标' }],
  C1CC0078: ['首页VIP分析', panel, 'analysis_vip_sales', 'html/analysis/vip_sales', { title: '首页VIP分析' }],
  C1CC0079: ['首页维护任务跟进', panel, 'task_list', 'html/task/list', { title: '首页维护任务跟进' }],

  // Other pages, labels and pictures than elsewhere
  C1CC0013: { iconColor: '#FF9920', win_params: { rightBtnIcon: [{ text: '调店申请记录' }] } },
  C1CC0029: glyph('icon-ee25'),
  C1CC0032: { ...glyph('icon-ea43'), win_name: 'index_vip', win_params: { content: 'html/index_vip' } },
  C1CC0061: picture('qiandao'),
  C1CC0063: picture('xxly'),
  C1CC0065: picture('pkhd'),
  C1CC0067: picture('xdbb'),
  C1CC0068: { ...picture('jbms'), itemText: '金币秒杀' },
  C1CC0083: picture('question_answer'),
  C1CC0084: picture('czlj'),
  C1CC0089: { ...picture('xd'), itemText: '巡店' },
  C1CC0091: picture('wjdy'),
  C1CC2041: picture('xdbb'),
  C1CC2043: picture('xd'),

  // Outside systems: a tap signs the person on there, see `tkw/_outside.ts`
  C1CC0087: ['云店', own('xd'), 'hcyd_retail_app', 'hcyd_retail_app', { title: '云店' }],
  C1CC0088: ['金币兑换', own('jbdh'), 'jbscdh', 'jbscdh', { title: '金币商城' }],
  C1CC0096: ['差评管理', own('cpgl'), 'chapingguanli', 'chapingguanli', { title: '差评管理' }],

  C1CC0114: ['绿色通道', own('hcyd'), 'green_channel', 'html/green_channel/index', { title: '绿色通道' }],
  C1CC0118: ['产品手册', own('xd'), 'styleDetailWin', 'html/style/style_tkw', { title: '产品手册' }],

  // Not granted by the server
  _C1CC00007: ['会员维护任务', glyph('icon-ea48'), 'taskList', 'html/task/list', { title: '会员维护任务' }],
  _C1CC00099: ['任务', look('rewu', 'icon-ea48'), 'tkwTaskFindMenu', 'html/index_task', { title: '任务' }],

  // Head office and branches see the same
  C1CC2037: 'C1CC0065',
  C1CC4001: 'C1CC0065', // PK活动
  C1CC2038: 'C1CC0063',
  C1CC4005: 'C1CC0063', // 学习乐园
  C1CC2040: 'C1CC0061',
  C1CC4007: 'C1CC0061', // 每日签到
  C1CC2042: 'C1CC0068',
  C1CC4002: 'C1CC0068', // 金币秒杀
  C1CC2057: 'C1CC0083',
  C1CC4020: 'C1CC0083', // 问答天地
  C1CC2058: 'C1CC0084',
  C1CC4021: 'C1CC0084', // 成长路径
  C1CC2060: 'C1CC0087',
  C1CC4023: 'C1CC0087', // 云店
  C1CC2061: 'C1CC0088',
  C1CC4024: 'C1CC0088', // 金币兑换
  C1CC2062: 'C1CC0091',
  C1CC4025: 'C1CC0091', // 调研问卷
  C1CC2073: 'C1CC0114',
  C1CC4032: 'C1CC0114', // 绿色通道
  C1CC2074: 'C1CC0118',
  C1CC4031: 'C1CC0118', // 产品手册
  C1CC4003: 'C1CC2043', // 巡店
  C1CC4008: 'C1CC2041', // 巡店报表
});

Menu.addCommonMenu('COMM4594', [
  '十万个为什么',
  own('swgwsm', 'icon-ea48'),
  'study_paradise_4594',
  'html/growth_path/group_detail',
  { title: '十万个为什么', group_id: '4594', group_type: '1' },
]);

const listOf =
  (...codes: string[]) =>
  (): MenuItem[] =>
    codes.map((code) => Menu.getInfo(code)!);

/**
 * The menus that come first on the home tab of stores, of head office and of branches. These lists only sort: the server
 * grants the menus.
 */
export const shortcutLists = {
  getDepotShowMenus: listOf('C1CC0061', 'C1CC0084', 'C1CC0083', 'C1CC0063', 'COMM4594', 'C1CC0068', 'C1CC0118'),
  getCompanyShowMenus: listOf('C1CC2040', 'C1CC2058', 'C1CC2057', 'C1CC2038', 'COMM4594', 'C1CC2042', 'C1CC2074'),
  getFranchiserShowMenus: listOf('C1CC4007', 'C1CC4021', 'C1CC4020', 'C1CC4005', 'COMM4594', 'C1CC4002', 'C1CC4031'),
  getDepotMenus: listOf(),
  getCompanyMenus: listOf('_C1CC00007'),
};

Object.assign(Menu, shortcutLists);
