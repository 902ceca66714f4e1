/*
 * Lists clerks through `pickList`, which gets its filters from `getQuery` for each query it
 * builds. A finished choice goes to `answerAll` or `answerOne`, depending on `multi`. With the
 * action 'changeVipExtendClerk' a single choice is first saved by `changeClerk`, and the opener
 * hears of it only if that succeeds.
 */
import { $, Brel, definePage, html, isStoreUser, type ServerRecord, Vek, VekApiUI } from 'core';
import { because, save, text } from 'kit';
import { pickList, type PickList } from '../../_pick';
import { join } from '../../_record';
import { answerWindow } from '../../_opener';

const { params } = device.page;
const isMulti = String(params.multi) === '1';

/** The figure that the list shows for each clerk, and by which it is sorted. */
const counts: Record<string, { name: string; field: string; order: string }> = {
  vip_extend: { name: '专属会员', field: 'vip_sum', order: '1' },
  style_main: { name: '主推商品', field: 'style_num', order: '2' },
};
/**
 * Undefined for another `choose_type`: the rows then have no figure and `order_column` is sent
 * empty.
 */
const counted = counts[params.choose_type];

let clerks: PickList<ServerRecord>;

/** Asks for a clerk, or for several. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Users of a store can only choose clerks of that store.
    $('.input-btn').toggleClass('dn', Boolean(params.depot_id) || isStoreUser());
    clerks = pickList({
      service: 'MiraBrelService.Vip.QueryClerkListService',
      // `getQuery` is spread last, so its fields win over the paging fields if names coincide.
      query: ({ page: pageIndex, size: pageSize, search }) => ({ pageIndex, pageSize, check_name: search, ...page.getQuery() }),
      pageSize: 15,
      fields: (clerk) => ({
        jobNo: text(clerk, 'clerk_jobno') || text(clerk, 'clerk_code'),
        countName: counted?.name,
        count: counted && Vek.getFloatValue(text(clerk, counted.field)),
      }),
      id: 'clerk_id',
      name: 'clerk_name',
      multi: isMulti,
      done: (chosen) => void (isMulti ? page.answerAll(chosen) : page.answerOne(chosen[0])),
    });
  },

  // The opener's store overrides the stores of the filter: with `depot_ids` '101,102' and
  // `depot_id` '101', only '101' is asked for. `type` is left out unless given, but an empty one
  // is sent.
  getQuery: () => ({
    ...Brel.getDepotV2Query({ ...VekApiUI._d_depot_filter, ...(params.depot_id && { depot_ids: params.depot_id }) }),
    order_column: counted?.order ?? '',
    ...(params.type !== undefined && { type: params.type }),
  }),

  async chooseStores() {
    const filter = await Brel.chooseDepotV2({ ...VekApiUI._d_depot_filter });
    // Without a filter the list stays as it is and isn't loaded again.
    if (!filter) return;
    $('.input-btn').toggleClass('text-accent', Object.values(filter).some(Boolean));
    clerks.reload();
  },

  answerAll(chosen: ServerRecord[]) {
    if (!chosen.length) return void VekApiUI.showToast('请选择导购');
    answerWindow({
      clerk_id: join(chosen, 'clerk_id'),
      clerk_names: chosen.map((clerk) => text(clerk, 'clerk_name')),
      clerks: chosen,
    });
  },

  async answerOne(clerk: ServerRecord) {
    // When `changeClerk` gives false, no answer is sent and another clerk can be tapped.
    if (params.action !== 'changeVipExtendClerk' || (await page.changeClerk(clerk))) answerWindow(clerk);
  },

  /** Gives the members that the opener names to this clerk. */
  async changeClerk(clerk: ServerRecord): Promise<boolean> {
    const question = html`确定要将所选会员的专属导购更改为<b>${text(clerk, 'clerk_name')}</b>?`;
    // `vip_ids` and `clerk_id` follow the spread, so `vip_info` can't replace them.
    const saved = await save({
      service: 'MiraBrelService.Vip.UpdateVipExtendClerkService',
      params: { ...Vek.getJson(params.vip_info), vip_ids: params.vip_ids, clerk_id: text(clerk, 'clerk_id') },
      confirm: { html: question },
      done: '修改成功',
      failed: because('修改会员专属导购失败'),
      repeatable: true,
    });
    return Boolean(saved);
  },
});
