/*
 * Holds sample data for opening the app's pages, keyed by page path. Small builders at the top
 * make numbered choices and footer settings, and a few shared constants fill several pages with
 * the same content. An entry is a single opening, or a list of named ones where a page is opened
 * in more than one state. Parameters are plain objects, or functions of the database where an
 * entry needs a real member or style.
 */
import type { Openings } from '../../tools/tour';

/**
 * Values are strings counted from 1: choices('上午', '下午') gives 上午 the value '1' and 下午 the value
 * '2'. A default elsewhere in the table refers to these numbers, so changing the order of the
 * texts changes what is preselected.
 */
const choices = (...texts: string[]) => texts.map((valueText, at) => ({ valueText, value: String(at + 1) }));
/**
 * Numbers like choices, but puts the text under name, the key that the item lists below use.
 */
const named = (...names: string[]) => names.map((name, at) => ({ name, value: String(at + 1) }));
/**
 * Returns an object to be spread into params next to other settings, or to serve as the whole
 * params.
 */
const footer = (name: string) => ({ footer_file: `html/templates/${name}` });

/**
 * Shared by three dialogs. Where textDefault is '1', the first reason, 尺码不合适, is the chosen one.
 */
const reasons = choices('尺码不合适', '质量问题', '顾客不喜欢');
/**
 * Here the value is the text itself, not a number.
 */
const menus = ['群发短信', '群发微信', '分配导购'].map((text) => ({ text, value: text }));
/**
 * The outer stylever_id has to match one of the stylevers in datas. Ids of colors and sizes are a
 * '0' before the position from 1, so 米白 is '01' and L is '03'. The pattern keeps two digits for up
 * to nine entries; a tenth would become '010'.
 */
const goods = {
  style_id: 'S01',
  stylever_id: '1',
  datas: {
    stylevers: [{ stylever_id: '1', stylever_name: '常规' }],
    colors: ['米白', '藏青'].map((color_name, at) => ({ color_id: `0${at + 1}`, color_name })),
    sizes: ['S', 'M', 'L'].map((size_name, at) => ({ size_id: `0${at + 1}`, size_name })),
  },
};
/**
 * Serves the clipping page once and the photo browser twice, so that the browser has two pictures
 * to go through.
 */
const picture = 'widget://css/images/no_style3.png';
/**
 * The sharing pages take it in different shapes: share_type expects it under shareObj, while
 * wxshare gets it as the params themselves. Its url is also the text of the QR code.
 */
const share = { title: '秋冬新品到店', description: '会员到店试穿有礼', url: 'https://shop.example/new' };
/**
 * The time is taken once, when this module loads, so it differs from run to run.
 */
const request = { method: 'login', log_time: Date.now(), source: 'start.html', params: { id: 1 }, success: true, times: 120 };

/**
 * Settings such as multi and showAll are the strings '0' and '1', not booleans; in JavaScript '0'
 * is truthy, so keep the form when adding entries. The find_popover entry has no params: it starts
 * from html/index_my and opens the page by a call to core.
 */
export const openings: Openings = {
  'html/UI/choose_clothing_pop': { params: goods },
  'html/UI/choose_plan_clothing': { params: goods },
  'html/UI/choose_menu_pop': [
    { name: 'menu', params: { items: named('销售额', '销量', '连带率'), value: '1' } },
    { name: 'dates', params: { items: named('今日', '本周', '本月', '自定义'), isDteType: true, range: '1', value: '1' } },
  ],
  'html/UI/choose_pay_type': {
    params: {
      title: '确认付款',
      msg: '会员充值',
      amount: 500,
      paytypes: [
        { PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信支付' },
        { PAY_TYPE: 'ALIPAY', PAY_TYPE_NAME: '支付宝' },
      ],
    },
  },
  'html/UI/choose_select_pop': { params: { title: '退货原因', items: [{ name: '原因', items: reasons }] } },
  'html/UI/classes-modal': {
    params: {
      user_name: '林静怡',
      data: [
        { shiftId: '1', shiftName: '早班', timeInterval: '09:00-15:00', checked: 'checked' },
        { shiftId: '2', shiftName: '晚班', timeInterval: '15:00-22:00' },
      ],
    },
  },
  'html/UI/content_pop': { title: '活动说明', params: { contentHtml: '<p>会员到店试穿，<b>即赠</b>丝巾一条。</p>' } },
  'html/UI/datechoose_pop': [
    { name: 'day', params: { title: '生日' } },
    { name: 'range', params: { range: '1' } },
  ],
  'html/UI/datepick_pop': {},
  'html/UI/modal_date': {},
  'html/UI/dialog': {
    params: {
      textTitle: '预约时间',
      titleColor: '#fff',
      titleBgColor: '#8a5a44',
      date: choices('周一', '周二'),
      time: choices('上午', '下午'),
    },
  },
  'html/UI/depot_selected': {
    title: '筛选',
    user: 'supervisor',
    params: { showAll: '1', ...footer('ui_depot_selected_footer') },
  },
  'html/UI/depot_selected_v2': { title: '筛选', user: 'office', params: footer('ui_depot_selected_footer_v2') },
  'html/UI/depot_selected_v2_company': {
    title: '零售公司',
    user: 'office',
    params: { showAll: '1', ...footer('ui_depot_selected_footer_v2') },
  },
  'html/UI/find_popover': { from: 'html/index_my', run: () => core.VekApiUI.ask({ url: 'html/UI/find_popover' }) },
  'html/UI/imageClip': { params: { imgUrl: picture } },
  'html/UI/photo_browser': { params: { browser_op: { images: [picture, picture] }, showSave: true } },
  'html/UI/input_bottom_pop': { params: { btnText: '发送', inputText: '这套搭配很好看' } },
  'html/UI/invoke_history': {
    title: 'API请求历史',
    params: { invoke_history: { items: [request] } },
  },
  'html/UI/modal_dialog_input': { params: { textTitle: '整单备注', textHolder: '请输入备注' } },
  'html/UI/modal_menu_middle': { params: { textTitle: '退货原因', textData: reasons, textDefault: '1' } },
  'html/UI/select_ui': { params: { textTitle: '退货原因', textData: reasons, inputPlaceholder: '其他原因' } },
  'html/UI/phone_sms': { title: '发短信', params: (db) => ({ phone: db.members[0].mobile, sms_content: '您预订的商品已到店' }) },
  'html/UI/qr_code': { title: '开电子发票', params: { code_url: share.url, qr_title: '电子发票', qr_hint: '扫码开电子发票' } },
  'html/UI/region_pop': { params: { title: '所在地区', chosen: ['浙江省', '杭州市'], levels: 3 } },
  'html/UI/share_type': { params: { shareObj: share } },
  'html/UI/transparent_pop': { params: { kind: 'confirm', msg_op: '确定要作废这张单据吗？', withCancel: true } },
  'html/UI/wxshare': { params: share },
  'html/UI/slide_menu_left': { params: { op: { menus } } },
  'html/UI/slide_menu_right': { params: { op: { menus } } },
  'html/UI/sms_validation': { params: (db) => ({ mobile: db.members[0].mobile }) },

  'html/address/select': { title: '选择地址', params: { street: '1' } },

  'html/main/choose_clerk_list': [
    { name: 'one', title: '选择导购', user: 'manager', params: { choose_type: 'vip_extend', multi: '0' } },
    { name: 'several', title: '选择导购', user: 'supervisor', params: { multi: '1', ...footer('foot_select_btn') } },
  ],
  'html/main/choose_user_list': { title: '选择用户', user: 'manager', params: { multi: '1', ...footer('foot_select_btn') } },
  'html/main/common_right_slide_filter': {
    params: {
      items: [{ code: 'kind', name: '类型', multi: '1', items: named('直营', '加盟', '联营') }],
      selectFilters: {},
      expands: { kind: '1' },
    },
  },
  'html/main/index_style_filter': {},
  'html/main/index_vip_filter': {},
  'html/main/tmpl_sms': {
    title: '短信模板',
    params: { hideCommitBtn: '1', rightBtnIcon: 'icon-f311', ...footer('foot_commit_btn') },
  },
  'html/main/tmpl_sms_add': { title: '添加短信模板', params: footer('foot_commit_btn') },
  'html/main/tmpl_wxmsg': { title: '微信模板', edition: 'tkw', params: { hideCommitBtn: '1', ...footer('foot_commit_btn') } },

  'html/popover/choose_depot': { user: 'supervisor' },
  'html/popover/index_style_main_clerk': {
    user: 'manager',
    // A function, so that the id is read from the database it is given and belongs to an existing
    // style. It needs at least one style there: with an empty list, reading id would throw.
    params: (db) => ({ style_id: db.styles[0].id, depot_id: '101', type: '1' }),
  },
  'html/popover/style_index_batch': { user: 'manager' },
  'html/popover/vip_concern': {},
  'html/popover/vip_index_batch': { user: 'manager' },

  'html/shop/vip_list': { title: '选择VIP', params: { department_id: '101' } },
  'html/presale/vip_list': { title: '选择VIP', params: { department_id: '101' } },
};
