import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  catchUp,
  covered,
  form,
  latest,
  type List,
  list,
  number,
  onDoubt,
  oneAtATime,
  onPull,
  record,
  recordOf,
  request,
  save,
  text,
  today,
} from 'kit';
import { type Code, codeBox } from '../../../../shared/codeBox';
import { whenLeft } from '../../../../shared/fields';
import { entriesOf } from '../../../../shared/head';
import { changeLines, finish, read, whenSaved } from '../../../../shared/changes';
import { showCounts, startCounts } from '../../../_counts';
import {
  act,
  can,
  chooseAct,
  deleteBill,
  entriesFor,
  getDiff,
  open,
  openDifferences,
  type Rights,
  stateService,
  submitBill,
  typeOf,
} from '../../../_operations';

const { params } = device.page;
const p0670_id = text(params, 'V_BILL_NO');
const depot_id = VekApi.getLoginUser().DEPARTID;
const rights: Rights = params.right ?? {};
const lineService = 'keloBrelService.clothing.QueryClothingCheckStockListService';
const listChanged = 'onRefreshMainInventoryList';

const categories = entriesOf('BB4C', 'DICT_CODE', {});
const readState = latest(() => request(stateService, { p0670_id }));

let lines: List<ServerRecord>;
let total = 0;
/** The head as the server has it. */
let saved: ServerRecord = {};
/** The text by which the lines were last searched. */
let searched = '';
/** The bill's state; -1 until the server has told it. */
let state = -1;

const leave = () => {
  VekApiUI.sendEvent(listChanged);
  device.windows.close();
};

/** Fills a stock-take with what is counted, and leads it through its differences to its end. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    VekApiUI.bindInput('#search');
    VekApiUI.sendEvent('onCloseEditType');
    VekApiUI.addEventCallback('onRefreshInventory', page.doSearch);
    VekApiUI.addEventCallback('updateInventoryButtonsState', page.updateButtonsState);
    VekApiUI.addEventCallback('onCloseInventoryAddPage', () => device.windows.close());
    page.applyRights();
    const [service, query] = page.headQuery;
    record({ service, query, loaded: page.showHead });
    startCounts('.list', { p0670_id, saved: page.onCountSaved, readAnew: page.doSearch });
    lines = list({
      row: 'line',
      service: (asked) => read(lineService, asked),
      pageSize: 10,
      query({ page: pageindex, size: pagesize }) {
        // Until lines are shown the total is unknown: 0 would tell a clerk who has just counted that there is nothing.
        if (!$('.line').length) $('.total').text('-');
        return { pageindex, pagesize, depot_id, p0670_id, query_search: searched };
      },
      fields: (line) => ({
        picture: text(line, 'stycolver_img', 'clothing_img'),
        name: text(line, 'style_name', 'style_id'),
        pieces: number(line, 'bill_nums'),
      }),
      loaded: page.showLines,
    });
    onPull(() => page.doSearch());
    onDoubt(page.updateButtonsState);
    void page.updateButtonsState();
  },

  applyRights() {
    const [canScan, canType] = [rights.B584 === true, rights.B585 === true];
    $('body').toggleClass('no-delete', rights.B610 !== true);
    $('.save').prop('disabled', rights.B559 !== true);
    $('.by-style').toggleClass('dn', !canType);
    $('.by-scanner').toggleClass('dn', !canScan);
    $('.entry').toggleClass('dn', !canScan && !canType);
  },

  // ------------------------------------------------------------------------------------------------------------- The head

  headQuery: ['B560', { DEPOT_ID: depot_id, P0670_ID: p0670_id }] as const,

  showHead(head: ServerRecord) {
    form.fillFrom(head);
    saved = head;
    // Without the right to save the head, its rows can't be changed.
    if (rights.B559 !== true) form.lock();
  },

  showMore: () => void $('.head').toggleClass('open'),

  chooseDay: () => form.chooseDate('bill_setdate', { enddate: today() }),
  enterRemark: () => form.enter('bill_remark', { textTitle: '请输入备注', rows: 3 }),

  async chooseCategory() {
    const found = await categories();
    if (!found) return;
    const entries = found.map((one) => ({ code: text(one, 'DICT_CODE'), name: text(one, 'DICT_NAME', 'DICT_CODE') }));
    const category = await form.choose('bill_style_sort', '货品分类', entries, ['code', 'name']);
    // For a saved bill the server sends only the category's code, so the row always shows the code.
    if (category) form.fill('bill_style_sort', category.code);
  },

  onSaveOrder: oneAtATime(async (): Promise<void> => {
    // If the head could not be loaded, nothing is saved: empty rows would replace it.
    if (!$('form').length) return void VekApiUI.showToast('单据信息还没有加载');
    const head = await covered(request(...page.headQuery));
    const now = head.success && recordOf(head.data);
    if (!now) return void VekApiUI.showToast(head.msg || '保存失败');
    const before = saved;
    saved = now;
    if (!(await catchUp(before, now))) return;
    const values = form.values();
    const { bill_id, bill_setdate, bill_style_sort, bill_remark, bill_type } = values;
    if (!bill_style_sort) return void VekApiUI.showToast('请选择货品分类');
    const rows = { BILL_ID: bill_id, BILL_SETDATE: bill_setdate, BILL_STYLE_SORT: bill_style_sort, BILL_REMARK: bill_remark };
    const sent = { DEPOT_ID: depot_id, P0670_ID: p0670_id, ...rows, BILL_TYPE: bill_type };
    const texts = { done: '保存成功', failed: '保存失败' };
    const isSaved = await whenSaved(() => save({ service: 'B559', params: sent, ...texts, repeatable: true }));
    if (isSaved) saved = values;
  }),

  // ------------------------------------------------------------------------------------------------------------ The lines

  doSearch() {
    const box = $<HTMLInputElement>('#search');
    box.val(String(box.val()).trim().toUpperCase());
    const isSame = searched === box.val();
    searched = String(box.val());
    whenLeft('.list', isSame ? lines.refresh : lines.reload);
  },

  showLines({ rows, page: index }: { rows: ServerRecord[]; page: number }) {
    // Only the first page tells the total, because somebody may have counted on while a later one was loading. A search without a
    // hit tells nothing of the bill.
    if (index === 1 && (rows.length || !searched)) total = number(rows[0], 'total_bill_nums');
    $('.total').text(total);
    for (const line of $('.line').toArray()) {
      const cells = $.data(line, 'record');
      if (rows.includes(cells)) showCounts($(line).find<HTMLElement>('.sizes')[0]!, VekApi.getJson(cells.subList));
    }
  },

  onCountSaved(_sku: ServerRecord, change: number, field: HTMLInputElement) {
    const pieces = $(field).closest('.line').find('.pieces');
    pieces.text(Number(pieces.text()) + change);
    $('.total').text((total += change));
  },

  async onDelStyleItem(line: ServerRecord) {
    const [style_id, stylever_id] = [text(line, 'style_id'), text(line, 'stylever_id')];
    const sent = { p0670_id, clothing_id: style_id, style_id, stylever_id, depot_id };
    const texts = { confirm: '您确定要删除该款式吗?', failed: '删除款式失败' };
    await changeLines({ service: 'B610', params: sent, ...texts, readAnew: page.doSearch });
  },

  onSearchBtnClickScan: (): void => void goods.take(),

  /** Opens the counts of a style, by colour and size. Single pieces are counted on another page. */
  async countStyle({ code, id, type, msg }: Code) {
    if (type === 0) return void VekApiUI.showToast(`【${code}】请输入款式编号`);
    if (type !== 1) return void VekApiUI.showToast(msg || `没有找到【${code}】`);
    const name = `inventory_style_input${p0670_id}`;
    const asked = { eventName: `${name}_input`, code: id, p0670_id };
    await VekApiUI.ask({ url: 'html/order/inventory/inventory_style_input', name, params: asked });
  },

  openScannerPage: (): void => open('scanner_inventory', '扫描盘点', 'scanner_inventory', { V_BILL_NO: p0670_id }),

  // -------------------------------------------------------------------------------------------------------- The whole bill

  async updateButtonsState() {
    const result = await readState();
    if (!result) return;
    if (!result.success) return void VekApiUI.showToast(result.msg || '获取单据状态失败');
    state = Number(result.data);
    $('.delete').prop('disabled', !can(act.remove, state, rights));
    $('.submit').prop('disabled', !can(act.submit, state, rights));
  },

  showMoreOps: oneAtATime(async (): Promise<void> => {
    if (state < 0) await covered(page.updateButtonsState());
    const entries = entriesFor(state, rights, true);
    const chosen = entries.length ? await chooseAct(p0670_id, entries) : undefined;
    if (!chosen) return;
    if (chosen === act.view) return openDifferences(p0670_id);
    if (chosen === act.submit) return page.onSubmitOrder();
    if (chosen === act.remove) return page.onDeleteOrder();
    if (chosen === act.saveHead) return page.onSaveOrder();
    // A full count sets to 0 what nobody has counted. If the clerk has just chosen the other type, it must be saved before the
    // differences are generated. To confirm them closes the page, so then all rows must be saved.
    const rows = chosen === act.confirm ? Object.keys(form.values()) : ['bill_type'];
    if (chosen !== act.withdraw && rows.some((name) => form.value(name) !== text(saved, name).trim()))
      return void VekApiUI.showToast('单据信息已修改，请先保存');
    if (!(await whenSaved(() => getDiff(p0670_id, typeOf[chosen]!)))) return;
    if (chosen === act.confirm) leave();
    else await covered(page.updateButtonsState());
  }),

  async onSubmitOrder(): Promise<void> {
    if (!can(act.submit, state, rights)) return;
    const check = { depot_id, p0670_id, check_type: 0 };
    if (await whenSaved(() => submitBill(p0670_id, check))) leave();
  },

  async onDeleteOrder(): Promise<void> {
    if (!can(act.remove, state, rights)) return;
    if (await whenSaved(() => deleteBill(p0670_id))) leave();
  },

  /** The window's header calls this before the window closes, and waits: what is being typed is still saved. */
  async onKeyBackCall() {
    const isSaved = await finish();
    VekApiUI.sendEvent(listChanged);
    return isSaved;
  },
});

const goods = codeBox((code) => page.countStyle(code), { opens: true });
