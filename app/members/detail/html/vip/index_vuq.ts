/*
 * Adapts the member page by laying its own methods over those that basePage returns, and calls the
 * earlier ones through `base` where their result is extended. At load it appends the extra markup;
 * `ready` then starts loading the side filters and registers the events that refresh the list.
 * Details are asked for with the store's date, the figures gain four more, and the analysis
 * replaces the usual drawing. The tabs come from `filteredTabs`, whose order the tab numbers here
 * depend on.
 */
import { $, basePage, changePage, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { runOptionThen } from '../../../_options';
import { countYearCare, drawYearCareBadge } from '../../../shared/yearCareBadge';
import type { memberCharts } from '../../_charts';
import { vip_id } from '../../_member';
import { memberTabs } from '../../_tabs';
import { salesAnalysis, unlessZero } from '../../vuq/_analysis';
import parts from '../../vuq/_parts.html';
import { filteredTabs, tabFilters } from '../../vuq/_tabs';
import { path, yearsOfStore } from '../../vuq/_years';
import type { page } from './index';

$(document.body).append(parts);

const base = basePage<typeof page & typeof memberTabs & typeof memberCharts>();
/**
 * Positions in `filteredTabs`. If a tab is moved there, these numbers must follow.
 */
const [wardrobeTab, tagsTab, careTab] = [0, 2, 3];

/**
 * The tab is compared when the event arrives, not when the listener is made, so a list that is out
 * of sight is left alone.
 */
const refreshIfAt = (tab: number) => () => void (memberTabs.activeTab() === tab && memberTabs.refresh());

changePage<typeof base>({
  ready() {
    base.ready();
    tabFilters.loadFilters();
    VekApi.on('RefreshVipConcernRemark', () => memberTabs.refresh());
    VekApiUI.addEventCallback('onvipLabelChange', refreshIfAt(tagsTab), device.page.window, device.page.frame);
  },

  async askDetails() {
    const years = await yearsOfStore();
    // Without the store's years there is no date to ask with, so the answer has the shape of a
    // failed request with no reason.
    if (!years) return { success: false, msg: '', data: '' };
    return VekApi.microservice(`${path}/detail`, { date: years.date, vipId: vip_id, depotId: VekApi.getLoginUser().DEPARTID });
  },

  describe: (member) => ({ ...base.describe(member), hasMoreFacts: true }),

  getFigures(member) {
    const inYuan = (field: string) => ({ value: unlessZero(VekApi.getThousandString(text(member, field))), unit: '' });
    const plain = (field: string) => ({ value: unlessZero(text(member, field)) });
    return [
      ...base.getFigures(member).map((figure) => (figure.field === 'kdj' ? { ...figure, ...inYuan('kdj') } : figure)),
      { field: 'bill_fsums', name: '近年消费', ...inYuan('bill_fsums') },
      { field: 'sale_num', name: '购买件数', value: text(member, 'sale_num') || '-' },
      { field: 'avg_discount', name: '平均折扣', ...plain('avg_discount') },
      { field: 'ldv', name: '连带率', ...plain('ldv') },
    ];
  },

  async drawOptions() {
    // Both run side by side, but the badge waits for the two of them, since it is drawn into the
    // options.
    const [count] = await Promise.all([countYearCare(vip_id), base.drawOptions()]);
    drawYearCareBadge($('.options'), count);
  },

  async renew() {
    const [count] = await Promise.all([countYearCare(vip_id), base.renew()]);
    drawYearCareBadge($('.options'), count);
  },

  onVipOpClick(member, tile) {
    const code = tile.getAttribute('type');
    // A tile of type `mark` reports under the name that `ready` listens to for tags. Any other
    // type is built in: `abc` gives `onabcChange`.
    const eventName = code === 'mark' ? 'onvipLabelChange' : `on${code}Change`;
    runOptionThen({ ...member, eventName }, tile, refreshIfAt(careTab));
  },

  drawAnalysis: () => void salesAnalysis.showSalesAnalysis(),
  buyNum: (_?: unknown, entry?: HTMLElement) => salesAnalysis.openPurchases(entry?.getAttribute('kind') ?? null),

  /** The page shows the balance only after it has changed. */
  showBalance() {},
  yearCarePhone: () => text(device.page.params, 'vip_phone'),
  canOpenYearCare: () => true,

  getTabs: () => filteredTabs,

  onTab() {
    // The year goes back to the first chip before `base.onTab` runs, so a list asked for from
    // there reads the reset year.
    if (memberTabs.activeTab() === wardrobeTab) tabFilters.resetYear();
    base.onTab();
  },
});
