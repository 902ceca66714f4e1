// Lets the user narrow a list in a panel that drops from its search bar. The panel is filled when it is first opened. If
// something could not be read, the panel asks for it again the next time.
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { createFilterGroup, type FilterGroup, FilterParts, oneAtATime, request, rowsOf, text } from 'kit';
import { askOrders } from '../shared/order';

interface Rules {
  /** Whether the panel also offers the members' levels, and whether it offers their states. */
  hasLevels?: boolean;
  hasStates?: boolean;
  /** Whether the panel shows the order in which the server lists the members. */
  showsOrder?: boolean;
  /** Called after each tap on a condition. */
  changed(): void;
}

const { params } = device.page;
/** The condition "会员等级", which the app adds to those of the server. With it the user chooses a level. */
const byLevel = '10';
const panel = `<div class="vek-slide-con"><div class="filter"></div></div>`;

let rules: Rules;
let groups: ReturnType<typeof createFilterGroup>[] = [];
let chosen: Record<string, string> = {};
let areLevelsShown: (isShown: boolean) => void = () => {};

const close = () => $('.input-con .slide-ico.dw').trigger('click');

function onTap(code: string): void {
  for (const group of groups) group.write(chosen);
  areLevelsShown(chosen.query_type === byLevel);
  $('.input-con .slide-ico').toggleClass('text-accent', chosen.query_type !== '0' || Boolean(chosen.vip_state));
  // After a tap on "会员等级" the panel stays open, because the user still has to choose the level.
  if (code === 'vip_state' || chosen.query_type !== byLevel) close();
  rules.changed();
}

function add(group: FilterGroup, hasAll = true): JQuery {
  const made = createFilterGroup(group, chosen, { isOpen: true, hasAll, fallsBack: true, onTap });
  groups.push(made);
  return made.element.appendTo('.input-con .filter');
}

/** The server's conditions; undefined when they can't be read, which is shown. */
async function askConditions(): Promise<{ items: ServerRecord[]; levels?: FilterGroup } | undefined> {
  const levels = rules.hasLevels ? await FilterParts.cardTypes('viptype_id', params.depot_filters) : undefined;
  if (rules.hasLevels && ![levels?.items ?? []].flat().length) return void VekApiUI.showToast('获取会员等级列表失败');
  const result = await request('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond');
  if (!result.success) return void VekApiUI.showToast(result.msg || '加载筛选列表失败');
  return { items: rowsOf(result), levels };
}

async function showOrder(): Promise<void> {
  const orders = await askOrders();
  if (!orders.length) return;
  const chips = orders.map(({ name }, at) => html`<span class="vek-op ${at ? '' : 'checked'}">${name}</span>`);
  $('.input-con .filter').append(
    html`<div class="orders"><div class="filter-title">排序</div><div class="vek-ops" edit_able="0">${chips}</div></div>`,
  );
}

async function showConditions(): Promise<void> {
  if (rules.hasStates && !groups.length) add({ code: 'vip_state', name: '会员状态', items: { 有效: '1', 失效: '0' } });
  if (groups.length > Number(rules.hasStates ?? 0)) return;
  const found = await askConditions();
  if (!found) return;
  const items = found.items
    .filter((item) => conditions.checkQueryFilter(item))
    .map((item) => ({ name: text(item, 'ITEM_VALUE'), value: text(item, 'ITEM_ID') }));
  if (!items.length) return;
  if (found.levels) items.splice(1, 0, { name: '会员等级', value: byLevel });
  add({ code: 'query_type', name: '会员', items }, false);
  if (!found.levels) return;
  const levels = add(found.levels);
  areLevelsShown = (isShown) => levels.toggleClass('dn', !isShown);
  areLevelsShown(chosen.query_type === byLevel);
}

const fill = oneAtATime(async () => {
  await showConditions();
  if (rules.showsOrder && !$('.orders').length) await showOrder();
});

export const conditions = definePage({
  /** Call this before `initLayout`, which ties the panel to the sign that opens it. */
  drawConditions(given: Rules) {
    rules = given;
    chosen = { query_type: String(Number(params.filter_condition) || 0) };
    $('.input-con-main').append('<div class="slide-ico filter-btn" onVekSlide="loadConditions">筛选</div>').after(panel);
  },

  loadConditions: (isOpen: string) => void (isOpen === '1' && fill()),

  /** Whether this condition is offered. An edition may leave some out. */
  checkQueryFilter: (_condition: ServerRecord): boolean => true,

  /** The parameters by which the list is narrowed. */
  query: (): ServerRecord => ({
    query_type: chosen.query_type,
    ...(rules.hasStates && { vip_state: chosen.vip_state ?? '' }),
    ...(chosen.query_type === byLevel && { viptype_id: chosen.viptype_id ?? '' }),
  }),
});
