import { $, Brel, createRows, definePage, onSlideIcoClick, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { list, number, rowsOf, text } from 'kit';
import { answersAs, answerWindow } from '../../_opener';

const { params } = device.page;
answersAs('doDepotSelected');
const services = 'com.kelo.service.check';

/** The tabs that are offered: 1 for the stores that the user looks after, 2 for all stores. */
const kinds: Record<string, number[]> = { 0: [1, 2], 1: [2], 2: [1] };
const offered = kinds[params.showAll] ?? [];

let kind = offered[0] ?? 1;
let checkName = '';
let cities: ReturnType<typeof list> | undefined;

/** Asks for stores city by city: whole cities, single stores, or all that the chosen tab stands for. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    for (const one of offered)
      $(`.common-tab[val="${one}"]`)
        .removeClass('dn')
        .toggleClass('active', one === kind);
    $('.common-tabs').toggleClass('dn', !offered.length);
    // Some openers leave out the window's footer, which has the button to confirm. This page then shows its own.
    $('.foot-bar').toggleClass('dn', Boolean(params.footer_file || params.footer_name));
    if (offered.length) page.reload();
    Brel.on('CommonTabClick', (val, isNew) => {
      if (!isNew) return;
      kind = Number(val);
      page.reload();
    });
  },

  reload() {
    if (cities) cities.reload();
    else cities = list({ service: page.loadCities, fields: (city) => ({ city: text(city, 'department_city') || '其他城市' }) });
  },

  async loadCities() {
    const query = { user_id: VekApi.getLoginUser().USERID, checkName, type: kind };
    const result = await VekApi.invoke(`${services}.QueryDepotListService`, query);
    if (!result.success) return { ...result, msg: result.msg || '查询失败' };
    const groups = ['queryMyDepot', 'queryAllDepot'].map((name) => Vek.getVal(result.data, name, '1'));
    groups.forEach((group, at) =>
      $('.common-tab span')
        .eq(at)
        .text(`(${number(group, 'count')})`),
    );
    return { ...result, data: Vek.getVal(groups[kind - 1], 'itemList', '1') ?? [] };
  },

  doSearch(text?: string) {
    checkName = String(text ?? $('.ipt').val())
      .trim()
      .toUpperCase();
    $('.ipt').val(checkName);
    page.reload();
  },

  search: () => page.doSearch(),

  async openCity(city: ServerRecord, icon: HTMLElement) {
    const stores = $(icon).closest('.city').find('.vek-ops');
    void onSlideIcoClick(icon);
    if (stores.children('.vek-op').length) return;
    const query = { user_id: VekApi.getLoginUser().USERID, checkName, type: kind, city_code: text(city, 'department_city_code') };
    stores.html('<div class="load-more loading">正在加载</div>');
    const { success, msg, data } = await VekApi.invoke(`${services}.QueryDepotListTwoService`, query);
    const found = success ? rowsOf(data) : [];
    stores.empty().append(createRows($('#store').html(), found));
    if (!found.length) stores.append($('<div class="load-more">').text(success ? '暂无数据' : msg || '查询失败'));
  },

  /** Marks a city, or takes the mark away. A city stands for all its stores, so none of them stays marked. */
  markCity(_city: ServerRecord, row: HTMLElement) {
    $(row).toggleClass('checked').closest('.city').find('.vek-op').removeClass('checked');
    page.showMarks(row);
  },

  markStore(_store: ServerRecord, chip: HTMLElement) {
    $(chip).toggleClass('checked').closest('.city').children('.row').removeClass('checked');
    page.showMarks(chip);
  },

  /** Marked cities and stores replace the choice of the tab. The number of marked stores stays in sight in a folded city. */
  showMarks(element: HTMLElement) {
    $('.common-tab').removeClass('active');
    const city = $(element).closest('.city');
    const count = city.find('.vek-op.checked').length;
    city.find('.marked').text(count ? `已选 ${count}` : '');
  },

  /** Called by the footer's button. */
  onDepotSelected() {
    const marked = (selector: string, field: string) =>
      $(selector)
        .toArray()
        .map((element) => text($.data(element, 'record') ?? $.data(element.parentElement!, 'record'), field));
    const cityCodeArray = marked('.city > .row.checked', 'department_city_code');
    const depotIdArray = marked('.vek-op.checked', 'department_id');
    const isAll = $('.common-tab').is('.active');
    answerWindow({ depotObj: { cityCodeArray, depotIdArray, checkName, filter_type: isAll ? kind : kind + 2 } });
  },
});
