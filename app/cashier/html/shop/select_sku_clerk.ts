import { $, bindNumber, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { draw, number, rowsOf, text } from 'kit';
import { change, ofBill } from '../../_sale';
import { changeShare, evenShares } from '../../cart/_shares';

type Clerk = { id: string; code: string; name: string; percent: number; isChosen: boolean };

const { bill_type, clothing_id } = device.page.params;

const pageSize = 15;
/** From this many clerks on, the page has a search box. */
const many = 16;

let clerks: Clerk[] = [];
const chosen = () => clerks.filter(({ isChosen }) => isChosen);
/** The fields with the clerks' shares, one for each chosen clerk. */
const shareFields = () => $<HTMLInputElement>('.share').toArray();

function share(percents: number[]): void {
  for (const [at, clerk] of chosen().entries()) clerk.percent = percents[at];
}

function readClerk(record: ServerRecord): Clerk {
  const [id, code, name] = ['CLERK_ID', 'CLERK_CODE', 'CLERK_NAME'].map((field) => text(record, field));
  const percent = number(record, 'SALE_PERCENT');
  return { id, code, name, percent, isChosen: percent > 0 };
}

/**
 * Reads all pages of the list, or answers why one could not be read: a clerk who is missing in the list would lose his share when
 * it is saved.
 */
async function readClerks(): Promise<Clerk[] | string> {
  const found: Clerk[] = [];
  for (let pageIndex = 1; ; pageIndex++) {
    const request = { ...ofBill(), clothing_id, searchstr: '', pageIndex, pageSize };
    const { status, msg, data } = await VekApi.invokeOldPage(pageIndex, pageSize, 'BD2G', request);
    if (!(Number(status) > 0)) return msg || '查询数据失败';
    const rows = rowsOf(data);
    found.push(...rows.map(readClerk));
    if (!data || !rows.length || pageIndex >= data.PAGECOUNT) return found;
  }
}

/** Several clerks share the sale of a SKU. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.setKeyBack(page.cancel);
    $('.list').on('change', '.share', (event) => page.onEditBlur(event.target));
    return page.getPageDatas();
  },

  async getPageDatas() {
    const found = await readClerks();
    clerks = typeof found === 'string' ? [] : found;
    $('.input-con').toggleClass('dn', clerks.length < many);
    page.updateChooseState();
    if (typeof found === 'string') draw('.list', 'failed').find('span').text(found);
    else if (!clerks.length) $('.list').html('<div class="nodata">暂无数据</div>');
  },

  updateChooseState() {
    const fields = ({ isChosen, percent }: Clerk) => ({ ticked: isChosen ? 'checked' : '', percent: percent.toFixed(2) });
    draw('.list', 'row', clerks, fields);
    for (const field of shareFields()) bindNumber(field, { min: 0 });
    $('[tap="saveClerkPercent"]').toggleClass('disabled', !chosen().length);
    page.doSearch(String($('.input-con .ipt').val()));
  },

  doSearch(typed: string) {
    const word = typed.trim().toLowerCase();
    clerks.forEach(({ name, code }, at) =>
      $('.list').children().eq(at).toggleClass('dn', !`${name}|${code}`.toLowerCase().includes(word)),
    );
  },

  onVekOpSelectedChange(clerk: Clerk, _row: HTMLElement, event: Event) {
    if ((event.target as Element).matches('.share')) return;
    clerk.isChosen = !clerk.isChosen;
    page.calcClerkPercent();
    page.updateChooseState();
    if (clerk.isChosen) shareFields()[chosen().indexOf(clerk)].focus();
  },

  /** Splits the sale evenly, whenever a clerk is added or removed. */
  calcClerkPercent: () => share(evenShares(chosen().length)),

  onEditBlur(field: HTMLInputElement) {
    const percents = changeShare(
      chosen().map(({ percent }) => percent),
      shareFields().indexOf(field),
      Vek.getFloatValue(field.value),
    );
    if (percents) share(percents);
    // The values change, but the rows aren't redrawn: the tap that has ended the typing may be on one of them.
    for (const [at, { percent }] of chosen().entries()) shareFields()[at].value = percent.toFixed(2);
  },

  async saveClerkPercent() {
    // What was typed only counts once the cursor leaves its field, which a tap on a button doesn't always bring about.
    for (const field of shareFields()) field.blur();
    if (!chosen().length) return void VekApiUI.showToast('请选择营业员');
    VekApiUI.loader.show();
    const clerk_list = JSON.stringify(chosen().map(({ id, percent }) => ({ clerk_id: id, sale_percent: percent, clothing_id })));
    const { success } = await change(
      'CheckOutSaveChooseClerkBySKU',
      { ...ofBill(), clothing_id, bill_type, clerk_list },
      '保存营业员失败',
    );
    if (success) VekApiUI.answer(true);
  },

  cancel: () => VekApiUI.answer(false),
});
