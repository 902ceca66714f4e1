/*
 * Shows the key sales figures of a period in panels that load independently of each other. `ready`
 * creates the panels and keeps them in `panels`, and `refresh` restarts them all when the stores
 * or the period tab change. The sales panel and the member panel each leave one sum in `sums` and
 * then call `setVipRebuyRate`, so the rate appears when the later of the two has arrived, in
 * whichever order they finish.
 */
import { $, Brel, definePage, html, isStoreUser, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { failureBlock, number, onNewDay, record, recordOf, request, text } from 'kit';
import { askOfMembers, chosenDays, offerStores, ownStore, user_id } from '../../_scope';
import { weekChart } from '../../_weeks';

const path = 'MiraBrelService.indicator_analysis';

/**
 * The order of the spreads matters: for store users the own store comes last and overrides the
 * stores of the filter.
 */
const whose = () => ({ user_id, ...VekApiUI._d_depot_filter, ...(isStoreUser() && { depot_ids: ownStore }) });
const asked = () => ({ ...chosenDays(), ...whose() });

/** The store's sales, and the sales to returning members. They come from two services, and the rate needs both. */
let sums: { sales?: number; rebuys?: number } = {};
/**
 * Empty until `ready` has filled it, so a `refresh` before that restarts nothing.
 */
let panels: { restart(): Promise<void> }[] = [];

const short = (figures: ServerRecord, names: string[]) =>
  Object.fromEntries(names.map((name) => [name, Vek.getFormatNumberString(number(figures, name))]));
const plain = (figures: ServerRecord, names: string[]) => Object.fromEntries(names.map((name) => [name, number(figures, name)]));

/** The key figures of a period, for the stores that the user may see. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.card-more').toggleClass('dn', !isStoreUser());
    // A page that was opened for a given store keeps it, so no choice is offered there.
    offerStores(!isStoreUser() && !device.page.params.depot_id, page.refresh);
    Brel.on('CommonTabClick', () => page.refresh());
    // Without this, the first sum of the new day could be divided by one of the day before.
    onNewDay(() => (sums = {}));
    panels = [page.getSumSales(), page.getSumSales2(), page.getVipDatas()];
    panels.push(weekChart({ service: `${path}.QueryMonthSaleService`, query: whose, hasTargets: true }));
  },

  /** Loads all figures anew. The old ones are removed at once, because they belong to another period or other stores. */
  refresh() {
    // Must come before the restarts: a panel that finishes early would otherwise combine its new
    // sum with the other panel's old one.
    sums = {};
    for (const panel of panels) void panel.restart();
  },

  openTargets: () => VekApiUI.openWindow('base', 'targetMonth', { title: '月指标完成', content: 'html/target_month' }),

  getSumSales: () =>
    record({
      service: `${path}.QueryIndicatorSaleGeneralService`,
      at: '.sales',
      row: 'sales',
      query: asked,
      fields(figures) {
        const [sales, target] = [number(figures, 'sale_sum'), number(figures, 'plan_sum')];
        const { value: total, unit } = Vek.getFormatNumber(sales);
        // A target of 10,000 with sales of 8,000 leaves 2,000, which is added to the text. Once
        // the target is reached the rest is zero or negative, and the addition is left out.
        const rest = Vek.getFloatValue(target - sales);
        const missing = rest > 0 ? `，还差${Vek.getFormatNumberString(rest)}` : '';
        return {
          total,
          unit,
          share: number(figures, 'vip_sale_rate'),
          before: page.setAnalysisRate(text(figures, 'hb_rate')),
          lastYear: page.setAnalysisRate(text(figures, 'tb_rate')),
          hasTarget: target > 0,
          reached: `${Vek.getFormatNumberString(sales)}/${Vek.getFormatNumberString(target)}${missing}`,
          rate: number(figures, 'finish_rate'),
        };
      },
      loaded(figures) {
        // A negative rate would be no valid width, so the bar starts at 0. Rates above 100 are not
        // cut: 120 gives a width of 120% and the class `over`.
        const rate = Math.max(0, number(figures, 'finish_rate'));
        $('.progress')
          .toggleClass('over', rate > 100)
          .css('--rate', rate)
          .children()
          .css('width', `${rate}%`);
        sums.sales = number(figures, 'sale_sum');
        page.setVipRebuyRate();
      },
    }),

  /** The rate with its colour. The server may write thousands with commas. */
  setAnalysisRate(value: string) {
    // "1,234.5" has to become "1234.5" before it is parsed. A rate of zero gets neither of the
    // trend classes.
    const rate = Vek.getFloatValue(value.replaceAll(',', ''), 1);
    return html`<b class="${rate && (rate > 0 ? 'trend up' : 'trend down')}">${rate}%</b>`;
  },

  getSumSales2: () =>
    record({
      service: `${path}.QueryIndicatorSaleStatisticalService`,
      at: '.summary',
      row: 'summary',
      query: asked,
      fields: (figures) => ({
        ...plain(figures, ['sale_bill', 'sale_num', 'discount', 'ldl']),
        ...short(figures, ['j_price_sum', 'sale_sum', 'jdj', 'kdj']),
      }),
    }),

  getVipDatas() {
    const panel = record<Record<'members' | 'rebuys', RequestResult>>({
      // The role is settled once, and both requests then use the same scope, so their figures are
      // about the same clerk or store.
      service: (params) =>
        askOfMembers(params, async (scope) => {
          const ask = (name: string) => request(`${path}.${name}`, scope);
          const [members, rebuys] = await Promise.all([
            ask('QueryVipSaleStatisticalService'),
            ask('QueryVipSaleStatisticalRebuyService'),
          ]);
          // The panel takes its status from the members if they succeeded, and otherwise from the
          // rebuys. It therefore fails as a whole only when both requests have failed.
          return { ...(members.success ? members : rebuys), data: { members, rebuys } };
        }),
      at: '.members',
      row: 'members',
      query: () => ({ ...asked(), date_type: VekApiUI._d_chooseDateType }),
      // If only one of the two requests fails, the figures of the other are shown.
      fields({ members, rebuys }) {
        // A failed request gives "-", because a 0 would look like a real figure.
        const told = ({ success, data }: RequestResult, name: string, worded: (value: number) => string | number) =>
          success ? worded(number(recordOf(data), name)) : '-';
        return {
          new_vip: told(members, 'new_vip', String),
          vip_sale_sum: told(members, 'vip_sale_sum', Vek.getFormatNumberString),
          vip_sale_rate: told(members, 'vip_sale_rate', (rate) => `${rate}%`),
          rebuy_sum: told(rebuys, 'rebuy_sum', Vek.getFormatNumberString),
        };
      },
      loaded({ members, rebuys }) {
        // A failure has to be stored as `undefined` and not as 0, since `setVipRebuyRate` tells an
        // unknown sum from an empty one by it.
        sums.rebuys = rebuys.success ? number(recordOf(rebuys.data), 'rebuy_sum') : undefined;
        page.setVipRebuyRate();
        // One block is enough when one request fails, because its retry restarts the panel and
        // with it both requests.
        const failed = [members, rebuys].find(({ success }) => !success);
        if (failed) failureBlock('nodata failed', failed, panel.restart).appendTo('.members');
      },
    });
    return panel;
  },

  /** Shows the share of returning members. Without both sums the share is unknown, which must not look like 0. */
  setVipRebuyRate() {
    const { sales, rebuys } = sums;
    const isKnown = sales !== undefined && rebuys !== undefined;
    // Rebuys of 2,500 in sales of 10,000 give 25%. Known sales of 0 give 0% instead of a division
    // by zero.
    const share = sales && rebuys ? Vek.getFloatValue((rebuys / sales) * 100) : 0;
    $('.rebuy-rate').text(isKnown ? `${share}%` : '-');
  },
});
