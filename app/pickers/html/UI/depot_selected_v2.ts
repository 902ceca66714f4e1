import { $, Brel, createRows, definePage, VekApi, VekApiUI, type ServerRecord } from 'core';
import { text } from 'kit';
import { fill } from '../../_fields';
import { pickList, type PickList } from '../../_pick';
import { join } from '../../_record';
import { answerWindow } from '../../_opener';

const { params } = device.page;
const isSingle = String(params.single) === '1';

const split = (ids: unknown) =>
  String(ids ?? '')
    .split(',')
    .filter(Boolean);

const isFavourite = (store: ServerRecord) => ['是', '1'].includes(text(store, 'is_collect'));

type Tab = PickList<ServerRecord>;

/** The stores of a tab. While none is chosen, the tab stands for all of them. */
const createTab = (pane: string, options: Omit<Parameters<typeof pickList>[0], 'id' | 'name'>): Tab =>
  pickList({
    ...options,
    at: `${pane} .list`,
    pageSize: 50,
    id: 'depot_id',
    name: 'depot_name',
    multi: !isSingle,
    changed: (count, total) =>
      $(`${pane} .pick-all`)
        .toggleClass('dn', isSingle)
        .children('.vek-op')
        .toggleClass('checked', !count)
        .next()
        .text(count ? `已选 ${count} 家` : `共 ${total} 家`),
  });

let managed: Tab;
let favourites: Tab;
const isManaged = () => $('#managed').hasClass('active');

/** The filters besides the search. The opener gives those of the last time. */
const filter = { manage_typeId: text(params, 'manage_typeId'), dealer_ids: text(params, 'dealer_ids') };

/** Asks which stores a report is about: some of them, or all that match the filters. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    fill($<HTMLInputElement>('.ipt')[0], text(params, 'depot_check_name'));
    managed = createTab('#managed', {
      service: (query) => Brel.getDepotListV2(query),
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        depot_check_name: search,
        ...page.getQuery(),
      }),
      fields: (store) => ({ star: isFavourite(store) ? 'icon-star-on' : 'icon-star' }),
      chosen: split(params.depot_ids)
        .slice(0, isSingle ? 1 : undefined)
        .map((depot_id) => ({ depot_id })),
    });
    favourites = createTab('#favourites', {
      service: 'MiraBrelService.depot.QueryUserCollectionDepotService',
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, user_id: VekApi.getLoginUser().USERID }),
      fields: () => ({ star: 'icon-star-on' }),
    });
    Brel.on('CommonTabClick', page.showTab);
    Brel.on('OrderClick', managed.reload);
    page.showCompanies();
    void page.loadTypes();
  },

  showTab(val: string) {
    $('.vektabcontent').removeClass('active').eq(Number(val)).addClass('active');
    // If the types could not be loaded, there is only "all".
    if (isManaged() && $('#types').children().length < 2) void page.loadTypes();
  },

  getQuery() {
    const order = $('.order-item.active');
    return { ...filter, depot_order_column: order.attr('val'), depot_order_type: order.attr('raise') === '1' ? 0 : 1 };
  },

  /** Changes a filter. No store stays chosen, because the new list may lack those that were. */
  narrow(change: Partial<typeof filter>) {
    Object.assign(filter, change);
    page.showCompanies();
    managed.choose([]);
    managed.reload();
  },

  /** Searches the stores of all companies. */
  doSearch: () => page.narrow({ dealer_ids: '' }),

  async loadTypes() {
    const types = [{ manage_typeId: '', manage_name: '全部' }, ...(await Brel.getDepotManageType())];
    $('#types')
      .empty()
      .append(
        createRows($('#type').html(), types, (type) => ({
          label: text(type, 'manage_name').replace('店', ''),
          state: text(type, 'manage_typeId') === filter.manage_typeId ? 'checked' : '',
        })),
      );
  },

  chooseType(type: ServerRecord, chip: HTMLElement) {
    $(chip).addClass('checked').siblings().removeClass('checked');
    page.narrow({ manage_typeId: text(type, 'manage_typeId') });
  },

  async chooseCompanies() {
    const chosen = await VekApiUI.ask({
      url: 'base',
      name: 'depotCompany',
      inWindow: true,
      eventName: 'ondepotCompanyChoosed',
      params: {
        title: '零售公司',
        content: 'html/UI/depot_selected_v2_company',
        showAll: '1',
        dealer_ids: filter.dealer_ids,
        footer_file: 'html/templates/ui_depot_selected_footer_v2',
        footerEventName: 'onDepotCompanyChoosed',
      },
    });
    if (chosen) page.narrow({ dealer_ids: text(chosen, 'dealer_ids') });
  },

  showCompanies() {
    const count = split(filter.dealer_ids).length;
    $('#companies')
      .toggleClass('text-accent', count > 0)
      .text(count ? `公司 ${count}` : '公司');
  },

  chooseAll() {
    (isManaged() ? managed : favourites).choose([]);
  },

  async changeFavourite(store: ServerRecord, star: HTMLElement) {
    const was = star.classList.contains('icon-star-on');
    // Without an answer the favourites may have changed all the same.
    if (!(await Brel.depot.updateCollection(text(store, 'depot_id'), was ? '1' : '0')))
      return [managed, favourites].forEach((tab) => tab.refresh());
    if (isManaged()) {
      $(star).toggleClass('icon-star', was).toggleClass('icon-star-on', !was);
    } else {
      favourites.choose(favourites.chosen().filter((one) => one !== store));
      managed.reload();
    }
    favourites.reload();
  },

  /** Called by the footer's button. An answer without ids stands for all stores that match its other fields. */
  async onDepotSelectedV2() {
    let stores = (isManaged() ? managed : favourites).chosen();
    // A store that the opener has named but the list hasn't shown yet can't be answered, because its name isn't known.
    if (isSingle) stores = stores.filter((store) => text(store, 'depot_name'));
    if (!stores.length && !isManaged() && !isSingle) {
      const all = await favourites.all();
      if (!all) return;
      stores = all;
    }
    if (!stores.length && (isSingle || !isManaged())) return void VekApiUI.showToast('请选择店铺');
    answerWindow({
      depot_ids: join(stores, 'depot_id'),
      depot_check_name: isManaged() ? String($('.ipt').val()).trim() : '',
      manage_typeId: isManaged() ? filter.manage_typeId : '',
      dealer_ids: filter.dealer_ids,
      ...(isSingle && { depot_names: join(stores, 'depot_name'), depot_user_ids: join(stores, 'depot_user_id') }),
    });
  },
});
