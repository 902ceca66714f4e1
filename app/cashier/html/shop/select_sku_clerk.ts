import { $, createRows, definePage, typedNumber, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { bill_id, change, depot_id } from '../../_sale';
import { changeShare, evenShares } from '../../cart/_shares';

type Clerk = { id: string; code: string; name: string; percent: number; isChosen: boolean };

const { bill_type, clothing_id } = device.page.params;

/** Enough for every store: who isn't on the list would lose his share when it is saved. */
const all = 999;
/** From this many clerks on there is a search. */
const many = 16;

let clerks: Clerk[] = [];
const chosen = () => clerks.filter(({ isChosen }) => isChosen);

function share(percents: number[]): void {
  for (const [at, clerk] of chosen().entries()) clerk.percent = percents[at];
}

function readClerk(record: ServerRecord): Clerk {
  const [id, code, name] = ['CLERK_ID', 'CLERK_CODE', 'CLERK_NAME'].map((field) => String(Vek.getVal(record, field, '1') ?? ''));
  const percent = Vek.getFloatValue(Vek.getVal(record, 'SALE_PERCENT', '1'));
  return { id, code, name, percent, isChosen: percent > 0 };
}

/** Several clerks share what a SKU brings. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.setKeyBack(page.cancel);
    $('.list').on('change', '.share', (event) => page.onShare(event.target));
    return page.load();
  },

  async load() {
    const { data, msg } = await VekApi.invokeOldPage(1, all, 'BD2G', { depot_id, bill_id, clothing_id, searchstr: '' });
    if (!data) return void $('.list').removeClass('loading').html($('<div class="nodata failed">').text(msg || '查询数据失败')[0]);
    clerks = [data.data].flat().map(readClerk);
    $('.input-con').toggleClass('dn', clerks.length < many);
    page.draw();
  },

  draw() {
    const fields = ({ isChosen, percent }: Clerk) => ({ ticked: isChosen ? 'checked' : '', percent: percent.toFixed(2) });
    $('.list').removeClass('loading').empty().append(createRows(VekApiUI.getTemplateByID('row'), clerks, fields));
    $('.sure').toggleClass('disabled', !chosen().length);
    page.search(String($('.input-con .ipt').val()));
  },

  search(text: string) {
    const word = text.trim().toLowerCase();
    clerks.forEach(({ name, code }, at) =>
      $('.list').children().eq(at).toggleClass('dn', !`${name}|${code}`.toLowerCase().includes(word)));
  },

  /** Whoever joins or leaves, the others share alike. */
  toggle(clerk: Clerk, _row: HTMLElement, event: Event) {
    if ((event.target as Element).matches('.share')) return;
    clerk.isChosen = !clerk.isChosen;
    if (chosen().length) share(evenShares(chosen().length));
    page.draw();
  },

  onShare(field: HTMLInputElement) {
    const clerk: Clerk = $.data(field.closest('.row')!, 'record');
    const value = Vek.getFloatValue(typedNumber(field.value));
    const percents = changeShare(chosen().map(({ percent }) => percent), chosen().indexOf(clerk), value);
    if (percents) share(percents);
    // The rows stay: a tap on one of them may be what has ended the typing.
    for (const [at, { percent }] of chosen().entries()) $<HTMLInputElement>('.share')[at].value = percent.toFixed(2);
  },

  async confirm() {
    if (!chosen().length) return void VekApiUI.showToast('请选择营业员');
    VekApiUI.loader.show();
    const clerk_list = JSON.stringify(chosen().map(({ id, percent }) => ({ clerk_id: id, sale_percent: percent, clothing_id })));
    const { success } = await change('CheckOutSaveChooseClerkBySKU', { clothing_id, bill_type, clerk_list }, '保存营业员失败');
    if (success) VekApiUI.answer(true);
  },

  cancel: () => VekApiUI.answer(false),
});
