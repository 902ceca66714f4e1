import { $, definePage, getSystemParameter, Lang, type ServerRecord, VekApiUI } from 'core';
import { request, rowsOf, text } from 'kit';
import { passes } from './_checks';
import { isPresale, mode } from './_mode';
import { answerOf, chooseRow } from './_questions';
import { callByCode, depot_id, header, ofBill, read, readByCode } from './_sale';
import { save } from './_saving';

const channelTerm = () => Lang.get('CHENG_JIAO_QU_DAO') ?? '成交渠道';
/** Whether goods on the bill are sold at a discount or returned. */
const wantsReason = () => read('BILL_RATEORRETURN') === '1';

/** The entry that removes the reason from the bill. */
const noReason = { dict_code: '', dict_name: '请选择' };
const nameToSave = (name: string) => (name === noReason.dict_name ? '' : name);
/** The bill holds only a reason's name, so its code is looked up here. */
const codeOf = (reasons: ServerRecord[], name: string) =>
  text(
    reasons.find((reason) => text(reason, 'dict_name') === name),
    'dict_code',
  );

const shiftsOfStores = new Map<string, ServerRecord[]>();
/** Details that could not be saved, by bill and reason. The pop-up offers them again when it is next opened. */
const unsavedDetails = new Map<string, string>();
/**
 * The bill whose checkout was stopped because its reason was missing. Its reason rows stay visible, whatever the store has set.
 */
let stoppedBill: string | undefined;

/** False after a failure, which is shown. */
async function saveField(service: string, fields: object, shown: ServerRecord, failure?: string): Promise<boolean> {
  VekApiUI.loader.show();
  const { success } = await save(service, { ...ofBill(), ...fields }, failure);
  if (success) Object.assign(header, shown);
  attributes.showValues();
  return success;
}

/** What a store may want to know of a sale: its shift, how the customer was won, and why she pays less or gets money back. */
export const attributes = definePage({
  showValues() {
    $('.shop-work-shift .form-value').text(read('SHIFT_NAME'));
    $('.ch-5092 .form-value').text(read('BILL_SELLTYPE_NAME'));
    $('.reason .form-value').text(read('BILL_BACK_REASON'));
    $('.reason-detail').toggleClass('dn', !read('BILL_BACK_REASON')).find('.form-value').text(read('BILL_BACK_REASONSUB'));
  },

  /** Shows the bill's shift and deal channel, which the store may demand. A shift that is neither demanded nor set is hidden. */
  showAttributes(needsShift: boolean, needsChannel: boolean) {
    attributes.showValues();
    $('.shop-work-shift')
      .toggleClass('must', needsShift)
      .toggleClass('dn', !needsShift && !read('SHIFT_NAME'));
    $('.ch-5092').toggleClass('must', needsChannel);
  },

  async onSetBillWorkShift() {
    const store = depot_id;
    if (!shiftsOfStores.get(store)?.length) {
      const found = await readByCode('B454', { depot_id }, '获取店铺工作班次失败');
      if (!found || store !== depot_id) return;
      shiftsOfStores.set(store, rowsOf(found));
    }
    const shifts = shiftsOfStores.get(store)!;
    const shift = await chooseRow('修改班次', shifts, ['SHIFT_ID', 'SHIFT_NAME'], read('SHIFT_ID'), { showSearch: true });
    if (shift) await attributes.updateBillWorkShift(shift.id, shift.name);
  },

  updateBillWorkShift: (bill_shift_id: string, SHIFT_NAME: string): Promise<boolean> =>
    saveField('CheckOutUpdateShift', { bill_shift_id }, { SHIFT_ID: bill_shift_id, SHIFT_NAME }, '修改班次失败'),

  async chooseChannel() {
    VekApiUI.loader.show();
    const { success, msg, data } = await callByCode('BAAS', { depot_id });
    if (!success && !rowsOf(data).length) return void VekApiUI.showToast(msg || `获取${channelTerm()}失败`);
    const channel = await chooseRow(`请选择${channelTerm()}`, rowsOf(data), ['DICT_CODE', 'DICT_NAME'], read('BILL_SELLTYPE'));
    if (channel?.id) await attributes.setBillSellType(channel.id, channel.name);
  },

  setBillSellType: (bill_selltype: string, BILL_SELLTYPE_NAME: string): Promise<boolean> =>
    saveField(
      'CheckOutUpdateSelltype',
      { bill_selltype },
      { BILL_SELLTYPE: bill_selltype, BILL_SELLTYPE_NAME },
      '设置单据分类失败',
    ),

  /** Shows the reason's rows where the store offers them. */
  async checkRateReturn() {
    const [own, rows] = [header, $('.shop-rate-return')];
    if (stoppedBill === ofBill().bill_id && wantsReason()) return;
    if (!wantsReason()) {
      // In a presale's cart the rows stay hidden if they were hidden before, even when the bill still has an old reason.
      rows.toggleClass('dn', !read('BILL_BACK_REASON') || (isPresale && rows.hasClass('dn')));
      return;
    }
    const isOffered = await getSystemParameter('5073', depot_id, null, () => {}, false);
    if (own === header && stoppedBill !== ofBill().bill_id) rows.toggleClass('dn', isOffered !== '1');
  },

  /** The reasons, or the details of the reason `parent`, after an entry for none. Undefined after a failure, which is shown. */
  async getBackReasons(parent?: { dict_parent_code: string }): Promise<ServerRecord[] | undefined> {
    VekApiUI.loader.show();
    const v1 = { dict_group_id: '1004', property_table: 'P0250', property_field: 'BILL_BACK_REASON', ...parent };
    const { success, msg, data } = await request('miraBillsService.archives.QueryDictService', { v1 });
    return success ? [noReason, ...rowsOf(data)] : void VekApiUI.showToast(msg || '获取打折退货原因失败');
  },

  /** A reason that the dictionary no longer holds has no list of details, but the clerk can still type one. */
  getBackReasonSubs: async (dict_parent_code: string): Promise<ServerRecord[] | undefined> =>
    dict_parent_code ? attributes.getBackReasons({ dict_parent_code }) : [noReason],

  async chooseReason() {
    const reasons = await attributes.getBackReasons();
    if (!reasons) return;
    const reason = await chooseRow(
      '打折退货原因',
      reasons,
      ['dict_code', 'dict_name'],
      codeOf(reasons, read('BILL_BACK_REASON')),
    );
    if (reason && (await attributes.updateBackReason(nameToSave(reason.name)))) await attributes.updateBackReasonSub('');
  },

  async chooseReasonDetail() {
    const reasons = await attributes.getBackReasons();
    const textData = reasons && (await attributes.getBackReasonSubs(codeOf(reasons, read('BILL_BACK_REASON'))));
    if (!textData) return;
    const owner = `${ofBill().bill_id} ${read('BILL_BACK_REASON')}`;
    const inputVal = unsavedDetails.get(owner) ?? read('BILL_BACK_REASONSUB');
    unsavedDetails.delete(owner);
    const name = 'select_rate_or_return';
    const answer = await VekApiUI.ask<{ value?: ServerRecord; inputVal?: string }>({
      url: `${mode.folder}/select_rate_or_return`,
      name,
      eventName: answerOf(name),
      params: {
        textTitle: '打折退货原因明细',
        textData,
        textDefault: codeOf(textData, inputVal),
        valueName: 'dict_code',
        valueTextName: 'dict_name',
        modalOpacity: 0.5,
        inputVal,
      },
    });
    if (!answer) return;
    const chosen = text(answer.value, 'dict_name');
    const detail = chosen ? nameToSave(chosen) : (answer.inputVal ?? '');
    if (!(await attributes.updateBackReasonSub(detail))) unsavedDetails.set(owner, detail);
  },

  updateBackReason: (bill_back_reason: string): Promise<boolean> =>
    saveField('CheckOutUpdateBackReason', { bill_back_reason }, { BILL_BACK_REASON: bill_back_reason }),

  updateBackReasonSub: (bill_back_reasonsub: string): Promise<boolean> =>
    saveField('CheckOutUpdateBackReasonSub', { bill_back_reasonsub }, { BILL_BACK_REASONSUB: bill_back_reasonsub }),
});

const bringIntoView = (row: string) => $(row)[0]?.scrollIntoView({ block: 'center', behavior: 'smooth' });

// Each of these functions answers false when something is missing, after it has told the clerk what.

export function hasShift(isDemanded: boolean): boolean {
  if (!isDemanded || !['', '0'].includes(read('SHIFT_ID'))) return true;
  void VekApiUI.showToast('尚未选择班次，请先选择！', 1000).then(attributes.onSetBillWorkShift);
  return false;
}

export function hasChannel(isDemanded: boolean): boolean {
  if (!isDemanded || read('BILL_SELLTYPE')) return true;
  bringIntoView('.ch-5092');
  return passes(`请选择${channelTerm()}！`);
}

export async function hasReason(): Promise<boolean> {
  if (!wantsReason() || read('BILL_BACK_REASON')) return true;
  const isDemanded = await getSystemParameter('5080', depot_id, null, true);
  if (isDemanded !== '1') return isDemanded !== undefined;
  stoppedBill = ofBill().bill_id;
  $('.shop-rate-return').removeClass('dn');
  bringIntoView('.shop-rate-return');
  return passes('请选择打折退货原因');
}
