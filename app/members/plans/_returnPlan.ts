import { $, createRows, getClerkID, loadImageUrl, type ServerRecord, VekApi, VekApiUI, definePage } from 'core';
import { dayOf, draw, figure, form, money, number, rowsOf, text } from 'kit';
import { textEditor } from '../shared/fieldRows';
import { member, oneLine } from './_plans';
import markup from './_returnPlan.html';
import type { PlanKind } from './_openedPlan';
import { dayEditor, demandsOf, drawRows, isTooLate, longText, numberEditor, type PlanField } from './_rows';

$(document.body).append(markup);

/** Whether the clerk writes the plan, sums it up, or only reads it. */
export type Mode = 'edit' | 'summary' | 'read';

const head: PlanField[] = [
  { name: 'plan_date', label: '执行时间', editor: dayEditor, placeholder: '请选择', demand: '请选择执行时间' },
  { name: 'supervisor', label: '监督人', editor: textEditor(), demand: '请填写监督人' },
  { name: 'plan_target_sums', label: '目标金额', unit: '元', editor: numberEditor(), demand: '请填写目标金额' },
  { name: 'plan_target_nums', label: '目标件数', unit: '件', editor: numberEditor(), demand: '请填写目标件数' },
  { name: 'vip_demand', label: '顾客需求', editor: longText, demand: '请填写顾客需求' },
];

const rate = numberEditor((typed) => (typed >= 0 && typed <= 1 ? '' : '折扣只能在0到1之间'));
const lineFields: PlanField[] = [
  { name: 'plansub_rate', label: '折扣', editor: rate },
  { name: 'plansub_sprice', label: '金额' },
  { name: 'plansub_top', label: 'TOP', editor: textEditor() },
  { name: 'main_buy', label: '核心卖点', editor: longText },
  { name: 'plansub_remark', label: '备注', editor: longText },
  { name: 'vip_problem', label: '顾客问题', editor: longText },
  { name: 'problem_response', label: '回答', editor: longText },
];

/** The fields that are written for each of the goods. */
const written = ['plansub_nums', ...lineFields.map(({ name }) => name)];

/** The goods of a plan. The server sends them in the field `listdetail`, and takes them in the field `data`. */
export const goodsOf = (plan?: ServerRecord): ServerRecord[] =>
  rowsOf(VekApi.getVal(plan, 'listdetail', '1') ?? VekApi.getVal(plan, 'data', '1'));
const dayIn = (plan: ServerRecord) => dayOf(text(plan, 'reorder_date'));

export const returnPlan: PlanKind = {
  service: 'ReturnPlanDetailQueryService',
  written: (plan) => ({
    ...Object.fromEntries(head.map(({ name, label }) => [label, name === 'plan_date' ? dayIn(plan) : text(plan, name)])),
    推荐商品: goodsOf(plan).map((line) => ['clothing_id', ...written].map((name) => text(line, name))),
  }),
  rows: (plan) => ({ ...plan, plan_date: dayIn(plan) }),
  list: '推荐商品',
  showList(plan) {
    $('.goods-lines').empty();
    addLines(goodsOf(plan), 'edit');
  },
};

/** The labels of those needed texts that a line of the plan lacks. */
export const missingIn = (line: ServerRecord, needed: string[]): string[] =>
  lineFields.flatMap(({ name, label }) => (needed.includes(name) && !oneLine(text(line, name)) ? label : []));

const cards = () => $('.goods-line').toArray();
const recordIn = (card: HTMLElement): ServerRecord => $.data(card, 'record');

const showAmount = (id: string, amount: string) => form.fill(`${id}.plansub_sprice`, amount, `${figure(amount)}元`);

/** Works out what the pieces cost with the discount. Each number is rounded as it is shown. */
function countAmount(card: HTMLElement, discount = form.value(`${card.id}.plansub_rate`)): void {
  const price = number(recordIn(card), 'clothing_jprice');
  const [pieces, factor] = [form.value(`${card.id}.plansub_nums`), discount].map((value) => VekApi.getFloatValue(value));
  showAmount(card.id, String(VekApi.getFloatValue(price * pieces! * factor!)));
}

let count = 0;

function addLines(lines: ServerRecord[], mode: Mode): void {
  const shown = { canEdit: mode === 'edit', isRead: mode !== 'edit', canSumUp: mode === 'summary' };
  const added = createRows(VekApiUI.getTemplateByID('line'), lines, (line) => ({
    ...shown,
    id: `line${++count}`,
    price: money(text(line, 'clothing_jprice')),
    amount: figure(text(line, 'plansub_sprice')),
  }));
  $('.goods-lines').children('.nodata').remove().end().append(added);
  loadImageUrl(added);
  if (mode !== 'edit') return;
  for (const card of added) {
    const [part, line] = [`${card.id}.`, recordIn(card)];
    const changed = (name: string, value: string) => name === 'plansub_rate' && countAmount(card, value);
    drawRows(`#${card.id} > .texts`, lineFields, { part, changed });
    for (const name of written) form.fill(part + name, text(line, name));
    showAmount(card.id, text(line, 'plansub_sprice'));
  }
}

/** Shows a plan in this mode, or the empty form of a new plan. */
export function showPlan(mode: Mode, plan?: ServerRecord): void {
  draw('.plan', 'plan', {
    canEdit: mode === 'edit',
    canSumUp: mode === 'summary',
    summary: mode === 'read' && text(plan, 'summary'),
  });
  const creator = plan ? [{ name: 'create_name', label: '创建人' }] : [];
  drawRows('.head', [...creator, ...head], { canEdit: mode === 'edit' });
  if (plan) form.fillFrom(returnPlan.rows(plan));
  const lines = goodsOf(plan);
  if (lines.length) addLines(lines, mode);
  else if (mode !== 'edit') $('.goods-lines').append('<div class="nodata">暂无数据</div>');
}

/** What was written for each of the goods, in their order. */
export const linesWith = (names: string[]): ServerRecord[] =>
  cards().map((card) => {
    const written = names.map((name) => [name, oneLine(form.value(`${card.id}.${name}`))]);
    return { clothing_id: text(recordIn(card), 'clothing_id'), ...Object.fromEntries(written) };
  });

/** The parameters that save the plan; undefined when something is missing, which is shown. */
export function readPlan(plan_id?: string): ServerRecord | undefined {
  if (form.isMissing(demandsOf(head)) || isTooLate()) return undefined;
  const { DEPARTID: department_id, USERNAME: create_name, USERID: cherk_id } = VekApi.getLoginUser();
  const lines = linesWith(written).map((line, at) => ({ ...line, stylever_id: text(recordIn(cards()[at]!), 'stylever_id') }));
  return {
    ...(plan_id && { plan_id }),
    vip_id: member.vip_id,
    ...Object.fromEntries(head.map(({ name }) => [name, form.value(name)])),
    department_id,
    cherk_id,
    create_name,
    data: JSON.stringify(lines),
  };
}

/** The id of the card for which the clerk is choosing a script. */
let asking = '';

/** What the form's buttons do. */
export const actions = definePage({
  deleteLine(_: unknown, button: HTMLElement) {
    $(button).closest('.goods-line').remove();
    void VekApiUI.showToast('删除成功');
  },

  addGoods() {
    const names = ['color_id', 'color_name', 'size_id', 'size_name', 'stylever_id', 'style_id'];
    const arrayList = cards().map((card) => Object.fromEntries(names.map((name) => [name, text(recordIn(card), name)])));
    VekApiUI.openWindow('base', 'add_shop', {
      title: '添加商品',
      content: 'html/vip/add_shop',
      vip_id: member.vip_id,
      arrayList,
    });
  },

  chooseScript(_: unknown, button: HTMLElement) {
    asking = $(button).closest('.goods-line').attr('id')!;
    VekApiUI.openWindow('base', 'check_service', { title: '服务话术', content: 'html/vip/check_service', vip_id: member.vip_id });
  },
});

/** Prepares a page whose plan can be written: listens to the pages where the clerk chooses goods and scripts. */
export function prepareForm(): void {
  const { window, frame } = device.page;
  getClerkID();
  VekApiUI.addEventCallback('addShop', ({ list }) => addLines(list, 'edit'), window, frame);
  VekApiUI.addEventCallback(
    'goLis',
    ({ words_question, words_answer }) => {
      form.fill(`${asking}.vip_problem`, words_question);
      form.fill(`${asking}.problem_response`, words_answer);
    },
    window,
    frame,
  );
  $(document).on('input', '.goods-line .stepper .ipt', ({ currentTarget }) =>
    countAmount($(currentTarget).closest('.goods-line')[0]!),
  );
}
