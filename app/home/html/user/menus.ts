import { Menu } from 'core';
import { community, glyph, goods, learning, member, report, selling, store } from './_looks';

/**
 * Every menu that the server can grant, by its code: the tile's label and look, the window, its page and its parameters.
 * Where another code stands instead, the menu is a copy of that one for another kind of user.
 */
Menu.register({
  // Stores
  C1CC0001: ['学习园地', learning('home_20', 'icon-book'), 'article_study', 'html/article/articles', { tab_type: 2 }],
  C1CC0002: ['时尚资讯', learning('sszx', 'icon-file'), 'article_fashion', 'html/article/articles', { tab_type: 1 }],
  C1CC0003: [
    '查价格',
    goods('cjg', 'icon-tag'),
    'style_search_ch_price',
    'html/style/style_search',
    { title: '查价格', type: 'ch_price' },
  ],
  C1CC0004: ['查库存', goods('ckc', 'icon-package'), 'style_search_ch_stock', 'html/style/style_search', { type: 'ch_stock' }],
  C1CC0005: ['查销售', goods('cxs', 'icon-chart'), 'style_sales_rank', 'html/style/style_sales_rank', { title: '销售排行' }],
  C1CC0006: [
    '收银',
    selling('sy', 'icon-cashier'),
    'shop_cart',
    'html/shop/shop_cart_frame',
    { footer_name: 'shop_cart_footer' },
  ],
  C1CC0007: ['查新品', goods('cxp', 'icon-f712'), 'style_new', 'html/style/style_new', { title: '新品' }],
  C1CC0008: ['打卡', store('dk', 'icon-clock'), 'attendance', 'html/OA/attendance'],
  C1CC0009: ['进店登记', store('jddj', 'icon-store'), 'store_sign', 'html/store_sign', { rightBtnText: '进店登记历史' }],
  C1CC0010: ['试穿登记', goods('scdj', 'icon-goods'), 'style_fitting', 'html/style/style_fitting'],
  C1CC0011: ['短信群发', member('dxqf', 'icon-f802'), 'sms_group_send', 'html/sms/group_send', { rightBtnIcon: 'icon-f012' }],
  C1CC0012: ['美照社区', community('mzsq', 'icon-camera'), 'user_photoshows', 'html/user/photoshows'],
  C1CC0013: ['导购管理', store('home_24', 'icon-ea53'), 'clerk_list', 'html/clerk/list', { rightBtnIcon: 'icon-f311' }],
  C1CC0014: ['我的二维码', member('wdewm', 'icon-qr'), 'clerk_invite_code', 'html/clerk/invite_code', { title: '我的二维码' }],
  C1CC0016: [
    '店长月总结',
    store('dzyzj', 'icon-file'),
    'summary_month_add',
    'html/depot/summary_month_add',
    { rightBtnText: '记录' },
  ],
  C1CC0017: ['公司公告', learning('gsgg', 'icon-notice'), 'company_news', 'html/article/articles', { tab_type: 4 }],
  C1CC0018: ['店铺考勤', store('dpkq', 'icon-calendar'), 'depot_attend_record', 'html/depot/attend_record'],
  C1CC0019: ['申请单', selling('sqd', 'icon-edit'), 'application_list', 'html/application/list'],
  C1CC0020: ['单据中心', selling('djzx', 'icon-order'), 'order_center', 'html/order/center'],
  C1CC0021: ['畅平销', goods('cpx', 'icon-trend'), 'smooth_unsalable', 'html/style/smooth_unsalable'],
  C1CC0022: ['查促销', goods('ccx', 'icon-coupon'), 'promotion_list', 'html/promotion/list'],
  C1CC0023: ['试穿分析', goods('scfx', 'icon-ea52'), 'style_analysis', 'html/style/style_analysis'],
  C1CC0024: ['VIP六大率', member('vipsdl', 'icon-chart'), 'vip_six_rate', 'html/vip/six_rate'],
  C1CC0026: ['指标查询', report('zbcx', 'icon-target'), 'target_year', 'html/target/year'],
  C1CC0027: ['排班', store('pb', 'icon-calendar'), 'depot_arrange', 'html/depot/depot_arrange'],
  C1CC0028: ['排班查询', store('pbcx', 'icon-calendar'), 'depot_arrange_query', 'html/depot/arrange_query'],
  C1CC0029: ['会员分配', member('hyfp', 'icon-ee25'), 'vip_distribution', 'html/vip/vip_fenpei', { title: '会员分配' }],
  C1CC0030: ['会员申请', member('hysq', 'icon-ed22'), 'vip_application', 'html/vip/vip_sq', { title: '公共池会员' }],
  C1CC0031: ['我的提成', report('wdtc', 'icon-wallet'), 'clerk_performance', 'html/clerk/performance'],
  C1CC0032: ['会员档案', member('hyda', 'icon-ea43'), 'vip_manage', 'html/vip/vip_manage', { menuType: 1 }],
  C1CC0033: ['导购日报', store('dgrb', 'icon-order'), 'clerk_daily', 'html/clerk/clerk_daily'],
  C1CC0034: ['销售圈', community('xsq', 'icon-trend'), 'community_sales_circle', 'html/community/sale_completion'],
  C1CC0035: [
    '陈列圈',
    community('clq', 'icon-photo'),
    'community_display_circle',
    'html/community/display_circle',
    { rightBtnIcon: 'icon-f311' },
  ],
  C1CC0036: [
    '搭配圈',
    community('dpq', 'icon-hanger'),
    'community_style_collocation',
    'html/community/style_collocation',
    { rightBtnIcon: 'icon-f311' },
  ],
  C1CC0037: ['返单分析', member('fdfx', 'icon-ec24'), 'reorder_plan_analysis', 'html/reorder/plan_analysis'],
  C1CC0038: ['VIP分析', member('vipfx', 'icon-ea52'), 'vip_analysis', 'html/vip/vip_analysis'],
  C1CC0041: ['退换货', selling('thh', 'icon-return'), 'customer_return_exchange', 'html/order/customer/order_list'],
  C1CC0044: ['新建会员', member('xjhy', 'icon-user'), 'vip_add', 'html/vip/add'],
  C1CC0045: ['库存消化率', goods('kcxhl', 'icon-stock'), 'rate_stock_sale', 'html/rates/rate_stock_sale'],
  C1CC0046: ['销售分析', report('xsfx', 'icon-trend'), 'analysis_sales', 'html/analysis/sales'],
  C1CC0047: ['积分换券', member('jfhq', 'icon-coupon'), 'coupon_exchange', 'html/coupon/exchange'],
  C1CC0048: ['上传小票', selling('scxp', 'icon-receipt'), 'retail_receipt', 'html/order/retail/receipt'],
  C1CC0049: ['考勤申请', store('kqsq', 'icon-ee48'), 'depot_kq_sq', 'html/depot/kq_sq', { rightBtnText: '申请记录' }],
  C1CC0050: ['考勤申请审批', store('kqsp', 'icon-ec50'), 'depot_kq_sp', 'html/depot/kq_sp'],
  C1CC0051: ['补打申请审批', store('bdsp', 'icon-ee48'), 'depot_bd_sp', 'html/depot/bd_sp'],
  C1CC0052: ['分享成交跟踪', selling('fxcj', 'icon-share'), 'order_share_list', 'html/order/share/list'],
  C1CC0053: ['导购日报查询', store('dgrbcx', 'icon-search'), 'clerk_daily_search', 'html/clerk/clerk_daily_search'],
  C1CC0054: ['分享商品', goods('fxsp', 'icon-share'), 'share_shop', 'html/user/share_shop'],
  C1CC0055: ['陈列指导', learning('clzd', 'icon-hanger'), 'ceng_zd', 'html/article/articles', { tab_type: 3 }],
  C1CC0056: ['盘点', selling('pd', 'icon-barcode'), 'order_inventory', 'html/order/inventory/list'],
  C1CC0057: ['货品学习', learning('hpxx', 'icon-study'), 'shop_study', 'html/article/articles', { tab_type: 6 }],
  C1CC0058: ['分享阅读记录', goods('fxyd', 'icon-eye'), 'shop_share_history', 'html/shop/shop_share_history'],
  C1CC0059: ['扎帐审批', store('zzsp', 'icon-cash'), 'depot_zazh', 'html/depot/depot_zazh'],
  C1CC0060: ['活跃会员', member('hyhy', 'icon-heart'), 'active_member', 'html/vip/active_member'],
  C1CC0061: ['每日签到', store('qiandao', 'icon-ec23'), 'attendance_book', 'html/clerk/attendance_book'],
  C1CC0062: ['学习任务', learning('xxrw', 'icon-task'), 'study_mission', 'html/study/task_list'],
  C1CC0063: ['学习乐园', learning('xxly', 'icon-study'), 'study_paradise', 'html/study/info_list'],
  C1CC0064: ['我的等级', community('wddj', 'icon-medal'), 'my_grades', 'html/clerk/my_grades'],
  C1CC0065: ['PK活动', community('pkhd', 'icon-medal'), 'pk_activity_list', 'html/activity/pk_list'],
  C1CC0066: ['商品主推分析', goods('spztfx', 'icon-star'), 'shop_analysis_list', 'html/shop/shop_analysis_list'],
  C1CC0067: ['巡店报表', store('xdbb', 'icon-chart'), 'depot_report', 'html/depot/depot_report'],
  C1CC0068: [
    '论坛管理',
    community('ltgl', 'icon-comment'),
    'forum_list',
    'html/forum/list',
    { rightBtnIcon: [{ val: 'message', icon: 'icon-eb50' }] },
  ],
  C1CC0069: [
    '计划巡店整改',
    store('xdzg', 'icon-ec48'),
    'depot_recheck_list',
    'html/check_depot/recheck_list',
    { title: '计划巡店整改', check_type: '0' },
  ],
  C1CC0070: ['完成率分析', glyph('icon-ea52'), 'analysis_sales', 'html/analysis/sales_tkw', { title: '完成率分析' }],
  C1CC0071: ['券使用分析', glyph('icon-ea35'), 'analysis_coupons', 'html/analysis/coupon_types', { title: '权益券使用分析' }],
  C1CC0073: [
    '自由巡店整改',
    store('xdzg', 'icon-ec48'),
    'check_depot_inspect_list',
    'html/check_depot/inspect_list',
    { title: '自由巡店整改', query_type: '0' },
  ],
  C1CC0074: [
    '自由巡店消息',
    store('xdxx', 'icon-ec52'),
    'check_depot_inspect_list',
    'html/check_depot/inspect_list',
    { title: '自由巡店消息', query_type: '1' },
  ],
  C1CC0075: [
    '提现申请',
    community('txsq', 'icon-cash'),
    'cash_apply',
    'html/kqf/cash_apply',
    { title: '提现申请', rightBtnText: '申请记录' },
  ],
  C1CC0076: ['直播', community('zhibo', 'icon-ea51'), 'live_publish_list', 'html/live/list', { title: '直播' }],
  C1CC0080: [
    '储值卡',
    member('czk', 'icon-card'),
    'the_cards',
    'html/kqf/the_cards',
    { title: '储值卡', rightBtnText: '我的储值' },
  ],
  C1CC0081: [
    '会员资料变更申请',
    member('hyzlbg', 'icon-edit'),
    'vip_modify_list',
    'html/vip_modify/vip_modify_list',
    { title: '会员资料变更申请', rightBtnText: '+添加申请' },
  ],
  C1CC0082: ['查会员', member('chy', 'icon-search'), 'search_vip', 'html/vip/search_vip', { title: '查会员' }],
  C1CC0083: [
    '问答天地',
    community('question_answer', 'icon-question'),
    'question_answer_list',
    'html/question_answer/question_answer_list',
    {
      title: '问答天地',
      rightBtnIcon: [
        { val: 'message', icon: 'icon-eb50' },
        { val: 'insert', icon: 'icon-f311' },
      ],
    },
  ],
  C1CC0084: [
    '成长路径',
    learning('czlj', 'icon-trend'),
    'growth_path_info',
    'html/growth_path/info',
    { title: '成长路径', rightBtnText: '更多' },
  ],
  C1CC0085: ['单据审批', store('djsp', 'icon-ec50'), 'flow_bill', 'html/flow_bill/flow_bill_list', { title: '单据审批' }],
  C1CC0086: ['发优惠券', member('fyhq', 'icon-gift'), 'vip_index', 'html/coupon/vip_index', { title: '发优惠券' }],
  C1CC0089: ['巡店管理', store('home_46', 'icon-store'), 'the_cards', 'html/check_depot/colligation', { title: '巡店管理' }],
  C1CC0090: ['积分领取', member('jflq', 'icon-points'), 'score_vip_receive_list', 'html/score/vip_index', { title: '积分领取' }],
  C1CC0091: ['调研问卷', learning('wjdy', 'icon-order'), 'questionnaire_wjdy', 'html/questionnaire/wjdy', { title: '调研问卷' }],
  C1CC0092: [
    '店员销售分析',
    report('dyxsfx', 'icon-clerk'),
    'salesan_alysis',
    'html/depot/salesan_alysis',
    { title: '店员销售分析' },
  ],
  C1CC0093: ['会员拉新', member('hylx', 'icon-users'), 'vip_new', 'html/vip/pull/vip_new', { title: '会员拉新' }],
  C1CC0094: ['进店转化率', store('jdzhl', 'icon-filter'), 'conversion', 'html/conversion', { title: '进店转化率' }],
  C1CC0095: [
    '会员拉新分析',
    member('hylxfx', 'icon-trend'),
    'vip_new_analysis',
    'html/vip/pull/vip_new_analysis',
    { title: '会员拉新分析' },
  ],
  C1CC0097: ['陈列任务', store('clrw', 'icon-task'), 'the_cards', 'html/community/display/display_task', { title: '陈列任务' }],
  C1CC0098: [
    '陈列任务整改',
    store('clrwzg', 'icon-ec48'),
    'the_cards',
    'html/community/display/display_task_rectify',
    { title: '陈列任务整改' },
  ],
  C1CC0099: ['白皮书内容', learning('bpsnr', 'icon-book'), 'display_white_book', 'html/article/articles', { tab_type: 7 }],
  C1CC0100: [
    '线上测试',
    learning('xscs', 'icon-ed58'),
    'study_online_test',
    'html/study/online_test',
    { rightBtnIcon: [{ icon: 'icon-eb27', val: 'state_filter', type: '0', text: '待完成' }] },
  ],
  C1CC0101: [
    '调店确认',
    store('tdqr', 'icon-ed22'),
    'store_confirm',
    'html/user/store_confirm',
    { title: '调店申请确认', type: 1 },
  ],
  C1CC0102: [
    '店铺用户审核',
    store('yhsh', 'icon-user'),
    'depot_user_check',
    'html/user/depot_user_check',
    { title: '店铺用户审核' },
  ],
  C1CC0103: 'C1CC2066', // 陈列任务审核
  C1CC0104: ['品牌销售', glyph('icon-eb52', '#ff8533'), 'brandSale', 'html/brand/sale', { title: '品牌销售' }],
  C1CC0105: ['导购销售排行', glyph('icon-ed20', '#ff8533'), 'clerkSalesRank', 'html/clerk/sales_rank', { title: '导购销售排行' }],
  C1CC0106: [
    '邀约管理',
    member('yygl', 'icon-ec23'),
    'vip_invite_manage',
    'html/vip/invite/invite_manage',
    { title: '邀约管理' },
  ],

  // Head office
  C1CC2001: 'C1CC0001', // 学习园地
  C1CC2002: 'C1CC0002', // 时尚资讯
  C1CC2003: 'C1CC0012', // 美照社区
  C1CC2005: ['月总结查询', store('dzyzj', 'icon-file'), 'summary_month_search', 'html/depot/summary_month_search'],
  C1CC2006: 'C1CC0017', // 公司公告
  C1CC2027: ['考勤记录', store('dpkq', 'icon-calendar'), 'depot_attendances', 'html/depot/depot_kq'],
  C1CC2028: 'C1CC0050', // 考勤申请审批
  C1CC2029: 'C1CC0051', // 补打申请审批
  C1CC2030: ['审批店铺坐标', store('dpzb', 'icon-location'), 'update_coordinate', 'html/OA/update_coordinate'],
  C1CC2031: 'C1CC0055', // 陈列指导
  C1CC2032: ['办事处打卡', store('bscdk', 'icon-company'), 'bsc_attendce', 'html/OA/bsc_attendce'],
  C1CC2033: ['办事处考勤', store('dpkq', 'icon-calendar'), 'bsc_kq', 'html/OA/bsc_kq'],
  C1CC2035: 'C1CC0057', // 货品学习
  C1CC2036: 'C1CC0038', // VIP分析
  C1CC2037: 'C1CC0065', // PK活动
  C1CC2038: 'C1CC0063', // 学习乐园
  C1CC2039: 'C1CC0062', // 学习任务
  C1CC2040: 'C1CC0061', // 每日签到
  C1CC2041: ['巡店报表', store('xdbb', 'icon-chart'), 'new_report_analysis', 'html/check_depot/new_report_analysis'],
  C1CC2042: 'C1CC0068', // 论坛管理
  C1CC2043: ['巡店', store('home_46', 'icon-store'), 'check_depot_types', 'html/check_depot/colligation', { title: '巡店管理' }],
  C1CC2044: [
    '计划巡店整改审核',
    store('xdsh', 'icon-ec50'),
    'check_depot_index',
    'html/check_depot/recheck_list',
    { title: '计划巡店整改审核', check_type: '1' },
  ],
  C1CC2045: 'C1CC0070', // 完成率分析
  C1CC2046: 'C1CC0071', // 券使用分析
  C1CC2047: 'C1CC0066', // 商品主推分析
  C1CC2048: ['自由巡店', store('home_47', 'icon-fd01'), 'check_depot_inspect', 'html/check_depot/inspect', { title: '巡店管理' }],
  C1CC2049: 'C1CC0073', // 自由巡店整改
  C1CC2050: 'C1CC0074', // 自由巡店消息
  C1CC2051: 'C1CC0076', // 直播
  C1CC2056: [
    '会员资料变更申请审批',
    member('hyzlsp', 'icon-ec50'),
    'vip_approval',
    'html/vip_modify/vip_approval',
    { title: '会员资料变更申请审批' },
  ],
  C1CC2057: 'C1CC0083', // 问答天地
  C1CC2058: 'C1CC0084', // 成长路径
  C1CC2059: 'C1CC0085', // 单据审批
  C1CC2062: 'C1CC0091', // 调研问卷
  C1CC2065: ['进店转化率', store('jdzhl', 'icon-filter'), 'conversion', 'html/conversion', { title: '进店转化率' }],
  C1CC2066: [
    '陈列任务审核',
    store('clrwsh', 'icon-ec50'),
    'conversion',
    'html/community/display/display_task_approval',
    { title: '陈列任务审核' },
  ],
  C1CC2067: [
    '陈列任务审批',
    store('djsp', 'icon-ec50'),
    'conversion',
    'html/community/display/display_task_review',
    { title: '陈列任务审批' },
  ],
  C1CC2068: 'C1CC0099', // 白皮书内容
  C1CC2069: 'C1CC0100', // 线上测试
  C1CC2070: 'C1CC0106', // 邀约管理

  // Branches
  C1CC4001: 'C1CC0065', // PK活动
  C1CC4002: 'C1CC0068', // 论坛管理
  C1CC4003: 'C1CC2043', // 巡店
  C1CC4004: 'C1CC2044', // 计划巡店整改审核
  C1CC4005: 'C1CC0063', // 学习乐园
  C1CC4006: 'C1CC0062', // 学习任务
  C1CC4007: 'C1CC0061', // 每日签到
  C1CC4008: 'C1CC2041', // 巡店报表
  C1CC4009: 'C1CC0070', // 完成率分析
  C1CC4010: 'C1CC0071', // 券使用分析
  C1CC4011: 'C1CC0066', // 商品主推分析
  C1CC4012: 'C1CC2044', // 计划巡店整改审核
  C1CC4013: 'C1CC2048', // 自由巡店
  C1CC4014: 'C1CC0073', // 自由巡店整改
  C1CC4015: 'C1CC0074', // 自由巡店消息
  C1CC4016: 'C1CC0076', // 直播
  C1CC4020: 'C1CC0083', // 问答天地
  C1CC4021: 'C1CC0084', // 成长路径
  C1CC4022: 'C1CC0085', // 单据审批
  C1CC4025: 'C1CC0091', // 调研问卷
  C1CC4026: 'C1CC0099', // 白皮书内容
  C1CC4027: 'C1CC0100', // 线上测试
  C1CC4028: 'C1CC2066', // 陈列任务审核
  C1CC4029: 'C1CC0106', // 邀约管理
});

Menu.register({
  C1CC0045: { itemRemark: '实时掌握库存消化情况，为商品快速周转做决策' },
  C1CC0104: { itemRemark: '关注品牌销售排名，了解品牌综合能力' },
  C1CC0105: { itemRemark: '导购销售排行' },
});
