/*
 * Lets a store work through one notice: it notes per line what is shipped, by which courier and
 * under which number, then ships, refuses or deletes the whole bill. Edits of a line go through
 * one sender that adds the line's keys, while scans send one piece by SKU and then reload the
 * lines. The head and the lines load separately, and both must be set up in ready before a refresh
 * can run. Ending the bill waits for pending saves, and success raises an event that the list of
 * notices listens for.
 */
import { $, definePage, onSlideIcoClick, openScanner, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { form, type List, list, number, oneAtATime, onPull, text } from 'kit';
import { type Code, codeBox, skuOf } from '../../../../shared/codeBox';
import { bindTexts, whenLeft } from '../../../../shared/fields';
import { endBill } from '../../../../shared/endBill';
import { categories, entriesOf, type Head, headForm } from '../../../../shared/head';
import { bindQuantities, digits } from '../../../../shared/quantities';
import { type Change, finish, type Params, read, send, sendPiece, whenSaved } from '../../../../shared/changes';

const { params } = device.page;
const { DEPARTID: depot_id, USERTYPE: op_type } = VekApi.getLoginUser();
const p0670_id = text(params, 'p0670_id');

const couriers = entriesOf('Vek.Q71.API.dll/Vek.Q71.API/Q71_OutPut_LogisticsList', 'DEPARTMENT_NAME', {});

/** The codes of the services that save a line's texts, by field, with the message when one fails. */
const texts: Record<string, [code: string, failed: string]> = {
  billsub_logistics_no: ['BC2C', '保存物流单号失败'],
  billsub_remark: ['BAAM', '保商品备注失败'],
};

/**
 * The line's keys come first, then the change, then the store. A typed quantity of 3 so becomes
 * p0670_id, p0671_id, ordersub_id, nums '3' and depot_id. The remaining parts of the change, such
 * as the message for a failure, pass through untouched.
 */
const sendLine = (line: ServerRecord, { params: changes, ...change }: Change) => {
  const keys = { p0670_id, p0671_id: text(line, 'P0671_ID'), ordersub_id: text(line, 'ORDERSUB_ID') };
  return send({ ...change, params: { ...keys, ...changes, depot_id } });
};

/**
 * Both are assigned in ready. reloadLines reads lines.refresh the moment it is called, so no
 * reload may run before that.
 */
let head: Head;
let lines: List<ServerRecord>;

/** Ends the bill in one of its three ways. The list of notices is then told, and the window closes. */
const end = (service: string, sent: Params, confirm: string, failed: string): Promise<void> =>
  whenSaved(async () => {
    const isDone = await endBill({ service, params: sent, confirm, failed });
    if (isDone) VekApiUI.sendEvent('ReloadAllocationNotifyList');
  });

/** Ships the goods that a notice asks for. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    void onSlideIcoClick($('.head'));
    head = headForm({
      exists: () => true,
      read: () => ['BAAD', { p0670_id, depot_id }],
      // Each save sends the category and the remark together, whichever of the two was changed.
      save: ({ bill_style_sort, bill_remark }) => ['BAAN', { p0670_id, bill_style_sort, bill_remark, depot_id }],
      failed: '更新货品分类或备注信息失败',
    });
    bindQuantities('.list', {
      typing: digits,
      save: (nums, _field, line) =>
        sendLine(line, {
          service: 'BAAK',
          params: { nums: String(nums) },
          failed: '保存发货数量失败',
          readAnew: page.reloadLines,
        }),
    });
    // The box's name does two jobs: it picks the service and becomes the name of the parameter. A
    // box named billsub_remark saves through BAAM as { billsub_remark: typed }. A box whose name
    // is not a key of texts would throw here, so a new box needs an entry there first.
    bindTexts('.list', '.text', (typed, line, { name }) => {
      const [service, failed] = texts[name]!;
      return sendLine(line, { service, params: { [name]: typed }, failed });
    });
    void head.load();
    lines = list({
      row: 'line',
      service: (asked) => read('BC0X', asked),
      pageSize: 200,
      // The range's end is renamed because this module already has a function called end.
      query: ({ start, end: upTo }) => ({
        p0670_id,
        full_order_id: text(params, 'full_order_id'),
        depot_id,
        cr_department_id: depot_id,
        op_type,
        start,
        end: upTo,
      }),
      fields: (line) => ({
        name: text(line, 'style_name', 'clothing_id'),
        wanted: number(line, 'NOTICE_NUMS'),
        shipped: Vek.getFloatValue(text(line, 'BILLSUB_NUMS')),
        courier: text(line, 'BILLSUB_LOGISTICS'),
        parcel: text(line, 'BILLSUB_LOGISTICS_NO'),
        remark: text(line, 'BILLSUB_REMARK'),
      }),
    });
    onPull(page.refresh);
  },

  refresh() {
    void head.load();
    page.reloadLines();
  },

  reloadLines: () => whenLeft('.list', lines.refresh),

  onChooseSort: oneAtATime(() => head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME'])),

  // ------------------------------------------------------------------------------------------------------------ Lines

  scanParcel(_line: ServerRecord, button: HTMLElement) {
    const field = $(button).siblings('input');
    // The field saves itself, as if the number had been typed.
    void openScanner((_key, _type, scanned) => void field.val(scanned).trigger('focusout'));
  },

  async onChooseLogis(line: ServerRecord, row: HTMLElement) {
    const textData = await couriers();
    if (!textData) return;
    const shown = $(row).find('.courier');
    const names = { valueName: 'DEPARTMENT_NAME', valueTextName: 'DEPARTMENT_NAME', textDefault: shown.text() };
    const choice = await VekApiUI.showMiddleMenu({ textTitle: '请选择货物流公司', modalOpacity: '0.5', textData, ...names });
    // Without a choice there is no value to read, and the check below then stops before anything
    // is sent. Choosing the courier that is already shown sends nothing either.
    const billsub_logistics = text(choice?.value, 'DEPARTMENT_NAME');
    if (!billsub_logistics || billsub_logistics === shown.text()) return;
    // The row takes the new name only after the save has succeeded, so a failure leaves the old
    // courier on screen.
    if (await sendLine(line, { service: 'BC11', params: { billsub_logistics }, failed: '保存物流公司失败' }))
      shown.text(billsub_logistics);
  },

  scan: () => goods.scan(),

  /** Each code counts one piece. The lines then show what the server has made of that. */
  async onScanner(code: Code): Promise<boolean> {
    const clothing_id = skuOf(code);
    // A code without a SKU counts nothing, yet answers true, as a counted piece does.
    if (!clothing_id) return true;
    // The SKU's id goes out as the barcode too, not the text that was scanned.
    const piece = { p0670_id, barcode: clothing_id, clothing_id, nums: 1, depot_id };
    const isCounted = await sendPiece({ service: 'BAAV', params: piece, failed: '保存商品发货数量失败' });
    // Runs after a failed save as well, so the quantities on screen come from the server either
    // way.
    page.reloadLines();
    return isCounted;
  },

  // ------------------------------------------------------------------------------------------------------ The whole bill

  summitAllocation: oneAtATime(async (): Promise<void> => {
    // A bill is submitted only with a category. Without one the page scrolls up to the head, shows
    // the message, and then opens the list of categories itself.
    if (form.value('bill_style_sort')) return end('BAAE', { p0670_id, depot_id }, '确定提交发货？', '提交失败');
    if (!$('.head .slide-ico').hasClass('dw')) void onSlideIcoClick($('.head'));
    window.scrollTo({ top: 0 });
    await VekApiUI.showToast('货品分类不能为空！');
    // The user may have chosen a category meanwhile.
    if (!form.value('bill_style_sort')) return page.onChooseSort();
  }),

  // Refusing and deleting need no category, unlike submitting.
  refuseAllocation: () => end('BAAJ', { p0670_id, depot_id }, '确定全部拒绝发货？', '全部拒绝发货失败'),
  deleteAllocation: () => end('BBUX', { p0670_id }, '确认删除此单？', '删除失败'),

  /** The window's header calls this before the window closes, and waits for the answer. */
  onKeyBackCall: finish,
});

/**
 * page and goods refer to each other. That works because each is read inside a function that runs
 * later, so neither may be used while the module is still loading.
 */
const goods = codeBox((code) => page.onScanner(code));
