/**
 * The pictures of the menu tiles: a drawing of the icon set on a ground of its subject's colour. Each becomes a PNG below
 * `app/css/home` when `npx tsx tools/gallery/pictures.ts` runs; the name is the file's. A new tile is one line here.
 */

// By subject. All are equally dark and half as strong as they could be: they tell the groups apart, go with the colour of
// every edition, and leave it to the red counts to call. The menus' glyphs have the same, see "_looks.ts" of the home tab.
const member = '#7c4d3b';
const goods = '#455b82';
const selling = '#216573';
const store = '#34674d';
const learning = '#5e537e';
const report = '#6f562a';
const community = '#794a60';

export const tiles: Record<string, [drawing: string, colour: string]> = {
  // Learning and notices
  home_20: ['book-open-text', learning], // 学习园地
  sszx: ['newspaper', learning], // 时尚资讯
  gsgg: ['megaphone-simple', learning], // 公司公告
  clzd: ['coat-hanger', learning], // 陈列指导
  hpxx: ['graduation-cap', learning], // 货品学习
  bpsnr: ['notebook', learning], // 白皮书内容
  xxrw: ['list-checks', learning], // 学习任务
  xxly: ['student', learning], // 学习乐园
  xscs: ['exam', learning], // 线上测试
  czlj: ['path', learning], // 成长路径
  learn: ['book-bookmark', learning], // 成长路径中的学习
  wjdy: ['clipboard-text', learning], // 调研问卷

  // Goods
  cjg: ['tag', goods], // 查价格
  ckc: ['package', goods], // 查库存
  cxs: ['chart-bar', goods], // 查销售
  cxp: ['sparkle', goods], // 查新品
  ccx: ['seal-percent', goods], // 查促销
  scdj: ['t-shirt', goods], // 试穿登记
  scfx: ['chart-donut', goods], // 试穿分析
  cpx: ['arrows-down-up', goods], // 畅平销
  spztfx: ['star', goods], // 商品主推分析
  kcxhl: ['gauge', goods], // 库存消化率
  fxsp: ['share-network', goods], // 分享商品
  fxyd: ['eye', goods], // 分享阅读记录

  // Selling, orders and stock
  sy: ['cash-register', selling], // 收银
  whys: ['calendar-plus', selling], // 无货预售
  djzx: ['files', selling], // 单据中心
  thh: ['arrows-left-right', selling], // 退换货
  scxp: ['receipt', selling], // 上传小票
  sqd: ['note-pencil', selling], // 申请单
  home_35: ['tray-arrow-down', selling], // 收货
  home_36: ['truck', selling], // 调拨发货
  pd: ['barcode', selling], // 盘点
  fxcj: ['handshake', selling], // 分享成交跟踪

  // Members
  hyda: ['identification-card', member], // 会员档案
  xjhy: ['user-plus', member], // 新建会员
  chy: ['magnifying-glass', member], // 查会员
  hyfp: ['user-list', member], // 会员分配
  hysq: ['user-check', member], // 会员申请
  hyhy: ['fire-simple', member], // 活跃会员
  hylx: ['users-three', member], // 会员拉新
  hylxfx: ['chart-line-up', member], // 会员拉新分析
  hyzlbg: ['user-gear', member], // 会员资料变更申请
  hyzlsp: ['user-circle-check', member], // 会员资料变更申请审批
  vip_sms_query: ['chat-text', member], // 会员短信查询
  dxqf: ['chats', member], // 短信群发
  yygl: ['calendar-check', member], // 邀约管理
  jfhq: ['ticket', member], // 积分换券
  fyhq: ['gift', member], // 发优惠券
  jflq: ['coins', member], // 积分领取
  czk: ['cardholder', member], // 储值卡
  vipfx: ['chart-pie-slice', member], // VIP分析
  vipsdl: ['hexagon', member], // VIP六大率
  fdfx: ['repeat', member], // 返单分析
  wdewm: ['qr-code', member], // 我的二维码

  // Store and staff
  dk: ['clock-user', store], // 打卡
  dpkq: ['calendar-dots', store], // 店铺考勤
  kqsq: ['clock-clockwise', store], // 考勤申请
  kqsp: ['clock-countdown', store], // 考勤申请审批
  bdsp: ['calendar-check', store], // 补打申请审批
  pb: ['calendar-blank', store], // 排班
  pbcx: ['calendar-star', store], // 排班查询
  bscdk: ['building-office', store], // 办事处打卡
  dpzb: ['map-pin', store], // 审批店铺坐标
  jddj: ['door-open', store], // 进店登记
  home_24: ['identification-badge', store], // 导购管理
  tdqr: ['swap', store], // 调店确认
  yhsh: ['user-focus', store], // 店铺用户审核
  home_46: ['storefront', store], // 巡店
  home_47: ['list-magnifying-glass', store], // 巡店查询
  xdzg: ['wrench', store], // 巡店整改
  xdsh: ['seal-check', store], // 巡店整改审核
  xdxx: ['chat-circle-text', store], // 自由巡店消息
  zzsp: ['vault', store], // 扎帐审批
  dgrb: ['notepad', store], // 导购日报
  dgrbcx: ['file-magnifying-glass', store], // 导购日报查询
  dzyzj: ['calendar-dot', store], // 店长月总结
  rewu: ['clipboard-text', store], // 任务
  djsp: ['stamp', store], // 单据审批
  jdzhl: ['funnel', store], // 进店转化率
  xdbb: ['presentation-chart', store], // 巡店报表
  home_57: ['file-text', store], // 巡店报告
  clrw: ['list-checks', store], // 陈列任务
  clrwzg: ['paint-brush', store], // 陈列任务整改
  clrwsh: ['seal-check', store], // 陈列任务审核
  qiandao: ['calendar-heart', store], // 每日签到

  // Reports
  zbcx: ['target', report], // 指标查询
  wdtc: ['hand-coins', report], // 我的提成
  xsfx: ['chart-line-up', report], // 销售分析
  dyxsfx: ['user-square', report], // 店员销售分析
  wclfx: ['chart-donut', report], // 完成率分析
  qsyfx: ['ticket', report], // 券使用分析

  // Community and rewards
  mzsq: ['camera', community], // 美照社区
  xsq: ['trend-up', community], // 销售圈
  clq: ['images', community], // 陈列圈
  dpq: ['palette', community], // 搭配圈
  ltgl: ['chats-circle', community], // 论坛管理
  wddj: ['medal', community], // 我的等级
  wdjb: ['coins', community], // 我的金币
  pkhd: ['trophy', community], // PK活动
  zhibo: ['broadcast', community], // 直播
  txsq: ['money', community], // 提现申请
  question_answer: ['question', community], // 问答天地
};

/** Edition tkw has a set of its own, in its own colour. */
const tkw = report;
export const tilesTkw: Record<string, [drawing: string, colour: string]> = {
  more: ['squares-four', tkw], // 全部
  pkhd: ['trophy', tkw], // PK活动
  czlj: ['path', tkw], // 成长路径
  jbms: ['lightning', tkw], // 金币秒杀
  jbdh: ['hand-coins', tkw], // 金币兑换
  qiandao: ['calendar-heart', tkw], // 每日签到
  question_answer: ['question', tkw], // 问答天地
  xxly: ['student', tkw], // 学习乐园
  swgwsm: ['lightbulb', tkw], // 十万个为什么
  wjdy: ['clipboard-text', tkw], // 调研问卷
  xd: ['storefront', tkw], // 巡店、云店、产品手册
  xdbb: ['presentation-chart', tkw], // 巡店报表
  cpgl: ['smiley-sad', tkw], // 差评管理
  hcyd: ['signpost', tkw], // 绿色通道
};

/** States of a growth path, plain marks without a ground. */
export const marks: Record<string, [drawing: string, colour: string]> = {
  growth_success: ['check-circle-fill', '#0a7447'],
  growth_underway: ['clock-fill', '#8d5400'],
  growth_unable: ['lock-simple-fill', '#666c79'],
};
