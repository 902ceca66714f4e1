import { Menu } from 'core';

/** The edition's own set of tile pictures. */
const own = (name: string) => `css/home/images_tkw/${name}.png`;
const glyph = (iconClass: string) => ({ iconImage: '', iconClass, iconColor: '#8a5510' });

Menu.register({
  // Figures on the home tab: granted like menus, never shown as tiles
  C1CC0077: ['首页综合指标', 'zhibo', 'analysis_colligation_sales', 'html/analysis/colligation_sales', { title: '首页综合指标' }],
  C1CC0078: ['首页VIP分析', 'zhibo', 'analysis_vip_sales', 'html/analysis/vip_sales', { title: '首页VIP分析' }],
  C1CC0079: ['首页维护任务跟进', 'zhibo', 'task_list', 'html/task/list', { title: '首页维护任务跟进' }],

  // Other pages, labels and pictures than elsewhere
  C1CC0013: { win_params: { rightBtnIcon: [{ text: '调店申请记录' }] } },
  C1CC0029: glyph('icon-ee25'),
  C1CC0032: { ...glyph('icon-ea43'), win_name: 'index_vip', win_params: { content: 'html/index_vip' } },
  C1CC0061: { iconImage: own('qiandao') },
  C1CC0063: { iconImage: own('xxly') },
  C1CC0065: { iconImage: own('pkhd') },
  C1CC0067: { iconImage: own('xdbb') },
  C1CC0068: { iconImage: own('jbms'), itemText: '金币秒杀' },
  C1CC0083: { iconImage: own('question_answer') },
  C1CC0084: { iconImage: own('czlj') },
  C1CC0089: { iconImage: own('xd'), itemText: '巡店' },
  C1CC0091: { iconImage: own('wjdy') },
  C1CC2041: { iconImage: own('xdbb') },
  C1CC2043: { iconImage: own('xd') },

  // Outside systems: a tap signs the person on there, see `_outside.ts`
  C1CC0087: ['云店', own('xd'), 'hcyd_retail_app', 'hcyd_retail_app', { title: '云店' }],
  C1CC2060: 'C1CC0087',
  C1CC4023: 'C1CC0087',
  C1CC0088: ['金币兑换', own('jbdh'), 'jbscdh', 'jbscdh', { title: '金币商城' }],
  C1CC2061: 'C1CC0088',
  C1CC4024: 'C1CC0088',
  C1CC0096: ['差评管理', own('cpgl'), 'chapingguanli', 'chapingguanli', { title: '差评管理' }],

  C1CC0114: ['绿色通道', own('hcyd'), 'green_channel', 'html/green_channel/index', { title: '绿色通道' }],
  C1CC2073: 'C1CC0114',
  C1CC4032: 'C1CC0114',
  C1CC0118: ['产品手册', own('xd'), 'styleDetailWin', 'html/style/style_tkw', { title: '产品手册' }],
  C1CC2074: 'C1CC0118',
  C1CC4031: 'C1CC0118',

  // Not granted by the server
  _C1CC00007: ['会员维护任务', 'icon-ea48', 'taskList', 'html/task/list', { title: '会员维护任务' }],
  _C1CC00008: ['更多', own('more'), 'allMenus', 'html/menu/groups', { title: '全部菜单' }],
  _C1CC00099: ['任务', 'rewu', 'tkwTaskFindMenu', 'html/index_task', { title: '任务' }],
  COMM4594: ['十万个为什么', own('swgwsm'), 'study_paradise_4594', 'html/growth_path/group_detail', { title: '十万个为什么', group_id: '4594', group_type: '1' }],
});
