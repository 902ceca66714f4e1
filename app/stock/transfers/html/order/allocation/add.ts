import { $, definePage, getSystemParameter, onSlideIcoClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import {
  covered,
  failureBlock,
  form,
  type List,
  list,
  number,
  oneAtATime,
  onceInSight,
  onPull,
  request,
  save,
  text,
  today,
} from 'kit';
import { type Code, codeBox } from '../../../../shared/codeBox';
import { whenLeft } from '../../../../shared/fields';
import { endBill } from '../../../../shared/ending';
import { categories, type Head, headForm, withFields } from '../../../../shared/head';
import { withoutCode } from '../../../../shared/matrix';
import { chooseStore, nameAlone } from '../../../../shared/stores';
import { changeLines, finish, read, whenSaved } from '../../../../shared/changes';
import { piecesIn, showSizes, startSizes } from '../../../_sizes';

const { params } = device.page;
const bill = { p0670_id: text(params, 'p0670_id') };
const user = VekApi.getLoginUser();
const depot_id = text(params, 'depot_id') || user.DEPARTID;
const checks = 'miraBillsBusinessService.Bill';

/** All fields of a head that the server takes, with the values of a new one. */
const blank: ServerRecord = {
  BILL_ID: '',
  SET_DEPARTMENT_NAME: '',
  GET_DEPARTMENT_ID: 0,
  GET_DEPARTMENT_NAME: '',
  BILL_STYLE_SORT: '',
  BILL_REMARK: '',
  BILL_SETDATE: today(),
  BILL_CNEE: '',
  BILL_CNEE_TEL: '',
  BILL_CNEE_ADDR: '',
  LOGITICS_ID: 0,
  LOGITICS_BILL: '',
  BILL_SELLTYPE: '',
  BACK_CALCTYPE: '2',
  BILL_BUSINESS_SORT: '',
};

/** The whole head as the server takes it, with the values of the form's rows. */
function headToSend(values: ServerRecord, record: ServerRecord = {}): ServerRecord {
  const head = withFields(withFields(blank, record), values);
  const names = {
    SET_DEPARTMENT_NAME: nameAlone(head.SET_DEPARTMENT_NAME),
    GET_DEPARTMENT_NAME: nameAlone(head.GET_DEPARTMENT_NAME),
  };
  return { ...head, ...names, GET_DEPARTMENT_ID: head.GET_DEPARTMENT_ID || 0, depot_id };
}

let head: Head;
let lines: List<ServerRecord> | undefined;
/** Resolves when the sending store is known. No bill can be created before. */
let sender = Promise.resolve();
let decimals = 0;
let total = 0;

const keysOf = (line: ServerRecord) => ({
  p0670_id: bill.p0670_id,
  style_id: text(line, 'STYLE_ID'),
  stylever_id: text(line, 'STYLEVER_ID'),
  sell_code: text(line, 'SELL_CODE'),
});

const inSight = onceInSight((line) => page.getStyleDetails($.data(line, 'record'), line));
/** The height of each line's sizes. While they are loaded anew, what stands below keeps its place. */
const heights = new Map<string, number>();

const showTotal = () => void $('.total').text((total = Vek.getFloatValue(total, decimals)));
const showPieces = (line: JQuery) => void line.find('.pieces').text(piecesIn(line[0], decimals));

/** A transfer to another store: its head is made first, then it is filled style by style. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    void onSlideIcoClick($('.head'));
    head = headForm({
      exists: () => Boolean(bill.p0670_id),
      read: () => ['B83B', { p0670_id: bill.p0670_id, depot_id: user.DEPARTID }],
      save: (values, record) => ['B83F', headToSend(values, record)],
      labels: { get_department_id: 'get_department_name' },
    });
    startSizes('.list', {
      decimals: () => decimals,
      readAnew: () => page.getOrderSubs(),
      saved(field, change) {
        total += change;
        showTotal();
        showPieces($(field).closest('.line'));
      },
    });
    onPull(() => (document.body.hasAttribute('is_add') ? page.refresh() : page.start()));
    await page.start();
  },

  /** Loads the store's settings first: without them a quantity or the terms could be wrong. */
  async start() {
    const decimal = await getSystemParameter('1001');
    const terms = decimal === undefined ? undefined : await getSystemParameter('1082', text(params, 'depot_id'));
    if (terms === undefined) {
      const place = $('.start').removeClass('loading').empty();
      const retry = () => page.start();
      return void failureBlock('nodata failed', { msg: '获取系统参数失败' }, retry).appendTo(place);
    }
    $('.start').remove();
    decimals = decimal === '1' ? 2 : 0;
    blank.BACK_CALCTYPE = terms === '0' ? '1' : '2';
    page.refresh();
  },

  refresh() {
    document.body.setAttribute('is_add', bill.p0670_id ? '0' : '1');
    if (!bill.p0670_id) return void (sender = page.getDepotInfo());
    void head.load();
    page.getOrderSubs();
  },

  /** Shows the user's store as the sender of a new bill. */
  async getDepotInfo() {
    if (!form.value('bill_setdate')) form.fill('bill_setdate', blank.BILL_SETDATE);
    const { success, data, msg } = await request('B7XL', { department_id: user.DEPARTID });
    if (!success) void VekApiUI.showToast(msg || '获取店铺信息失败');
    const code = text(data, 'department_user_id');
    const name = withoutCode(text(data, 'department_name'), code);
    form.fill('set_department_name', code ? `[${code}]${name}` : name);
  },

  onAddBill: oneAtATime(async () => {
    await covered(sender);
    const sent = headToSend({ ...form.values(), get_department_name: form.shown('get_department_id') });
    const created = await save({ service: 'B83F', params: sent, failed: '新增调拨发货单失败' });
    if (!created) return;
    bill.p0670_id = text(created.data, 'V_BILL_NO');
    if (bill.p0670_id) page.refresh();
    else void VekApiUI.showToast('新增调拨发货单失败');
  }),

  async doChooseBillGetDepot() {
    const store = await chooseStore({ id: form.value('get_department_id'), label: form.shown('get_department_id') });
    if (store) await head.change({ get_department_id: store.id }, { get_department_name: store.label });
  },

  doChooseBillSetDate: () => head.chooseDay('bill_setdate'),
  chooseCategory: () => head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),

  // ------------------------------------------------------------------------------------------------------------ Lines

  getOrderSubs(): void {
    if (lines) return whenLeft('.list', lines.refresh);
    lines = list({
      row: 'line',
      service: (asked) => read('B834', asked),
      pageSize: 100,
      query({ size: pageSize, start, end }) {
        // Until lines are shown the total is unknown: 0 would tell a clerk who has just added goods that there are none.
        if (!$('.line').length) $('.total').text('-');
        return { depot_id, p0670_id: bill.p0670_id, pageSize, start, end };
      },
      fields: (line) => ({
        picture: text(line, 'stycolver_img', 'clothing_img'),
        name: text(line, 'style_name', 'style_id'),
        version: text(line, 'stylever_name'),
      }),
      empty: '暂无数据，点击重新获取',
      loaded({ rows, page: index, list: place }) {
        $(place).children('.nodata').attr('tap', 'getOrderSubs');
        if (index === 1) total = number(rows[0], 'TOTAL_BILL_NUMS');
        showTotal();
        const isNew = (_: number, line: HTMLElement) => rows.includes($.data(line, 'record'));
        for (const line of $('.line').filter(isNew)) {
          const height = heights.get(JSON.stringify(keysOf($.data(line, 'record'))));
          if (height) $(line).find('.sizes').css('min-height', height);
          inSight.observe(line);
        }
      },
    });
  },

  getStyleDetails(line: ServerRecord, element: HTMLElement) {
    const place = $(element).find('.sizes');
    void showSizes(place[0]!, keysOf(line), () => {
      place.css('min-height', '');
      heights.set(JSON.stringify(keysOf(line)), place[0]!.offsetHeight);
      showPieces($(element));
    });
  },

  async onDelStyleItem(line: ServerRecord) {
    const { p0670_id, style_id, stylever_id, sell_code } = keysOf(line);
    if (!style_id) return;
    const sent = { p0670_id, style_id, stylever_id, depot_id, sell_code };
    const texts = { confirm: '确定要删除该商品么?', failed: '删除商品失败' };
    await changeLines({ service: 'B82X', params: sent, ...texts, readAnew: page.getOrderSubs });
  },

  scan: () => goods.scan(),
  onAlocationSearchBtnClick: (): void => void goods.take(),

  /** Adds goods to the bill. Only the code of a style is taken. */
  async addGoods({ code, id, type, msg }: Code) {
    if (type === 0) return void VekApiUI.showToast(`【${code}】请输入商品编号`);
    if (type !== 1) return void (msg && VekApiUI.showToast(msg));
    const name = `allocation_style_input${bill.p0670_id}`;
    const asked = { eventName: `${name}_input`, style_id: id, p0670_id: bill.p0670_id, decimal: decimals };
    await VekApiUI.ask({ url: 'html/order/allocation/allocation_style_input', name, params: asked });
    page.refresh();
  },

  // ------------------------------------------------------------------------------------------------------ The whole bill

  onDeleteBill: () =>
    whenSaved(async () => {
      const texts = { confirm: '确定要删除该调拨发货单?', done: '删除成功', failed: '删除失败' };
      await endBill({ service: 'B82W', params: { ...bill }, ...texts });
    }),

  /** Submits the bill. The server compares it with the stock, twice, before the goods go out. */
  onSummitBill: () =>
    whenSaved(async () => {
      const { p0670_id } = bill;
      const v1 = { p0670_id, check_type: 0 };
      const confirm = '提交后不能撤回，确认要提交吗？';
      const check = { params: { v1 }, failed: '检查库存失败', repeatable: true };
      if (!(await save({ service: `${checks}.CheckChannelStock`, ...check, confirm }))) return;
      if (!(await save({ service: `${checks}.CheckStock`, ...check }))) return;
      const texts = { done: '提交成功', failed: '提交失败' };
      const params = { p0670_id, remark: '' };
      await endBill({ service: 'B832', params, ...texts });
    }),

  /** The window's header calls this before the window closes, and waits for the answer. */
  onKeyBackCall: finish,
});

const goods = codeBox((code) => page.addGoods(code), { opens: true });
