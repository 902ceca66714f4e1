import { $, definePage, getTemplateHtml, html, type RequestResult, type ServerRecord, toStyleDetail, VekApi } from 'core';
import { draw, list, money, request, rowsOf, shortTime, text } from 'kit';
import { vip_id } from './_member';
import { chooseChip } from './_section';

export interface MemberTab {
  name: string;
  /** The id of the rows' template. */
  row: string;
  fields?: (record: ServerRecord) => ServerRecord;
  /** Asks for a page of rows. `query` has what every tab sends. */
  ask(query: ServerRecord): Promise<RequestResult>;
  /** Asks for the chips above the list. At first the first chip is chosen. The tab sends the `company_id` of the chosen chip. */
  groups?(): Promise<RequestResult>;
  /** The id of a template for controls above the list. */
  bar?: string;
}

const [daily, yearly] = ['-1001', '-1002'];
const careKinds = [
  { company_id: daily, company_name: '日常维护' },
  { company_id: yearly, company_name: '365维护' },
];
const ways: Record<string, string> = { 1: '短信沟通', 2: '微信沟通', 3: '电话回访', 4: '线下沟通' };
const tag = '<div class="fact"><span>${type_name}</span><b>${option_datavalue}</b></div>';

const priced = (style: ServerRecord) => ({
  clothing_jprice: money(text(style, 'clothing_jprice')),
  SHOW_STYLE_ID: text(style, 'style_id', 'stycolver_id'),
});

export const careFields = (record: ServerRecord) => ({
  user_img: text(record, 'user_img', 'clerk_img'),
  user_name: text(record, 'user_name', 'clerk_name'),
  wh_type: text(record, 'type_discribe') || (ways[text(record, 'wh_type')] ?? '到店'),
  wh_time: shortTime(text(record, 'wh_time')),
  wh_content: text(record, 'wh_content', 'maintain_content'),
});

export const wardrobe: MemberTab = {
  name: '衣橱',
  row: 'style',
  fields: priced,
  ask: (query) => request('keloBrelService.service.vip.VipWardrobeService', { ...query, vip_code: vip_id, vipId: vip_id }),
};

export const recommended: MemberTab = {
  name: '为TA推荐',
  row: 'style',
  fields: priced,
  ask: (query) => request('com.kelo.app.service.vip.ChooseForVipDaoService', query),
};

export const tags: MemberTab = {
  name: '标签',
  row: 'tags',
  fields: (group) => ({ mList: getTemplateHtml(tag, VekApi.getVal(group, 'mList', '1')) }),
  ask: (query) => request('com.kelo.app.service.vip.QeryVipLableListService', query),
};

export const brandCompanies = 'com.kelo.app.service.tag.GetBrandCompanyService';

export const tagsByBrand: MemberTab = {
  ...tags,
  groups: () => request(brandCompanies, { depot_id: VekApi.getLoginUser().DEPARTID }),
};

export const remarks = 'keloBrelService.service.vip.QueryVipRemarksService';

export const care: MemberTab = {
  name: '维护纪录',
  row: 'care',
  fields: careFields,
  groups: async () => ({ success: true, msg: '', data: careKinds }),
  ask: (query) =>
    request(query.dict_group_id === daily ? 'keloBrelService.vipMaintain.QueryVipMaintainRecordListService' : remarks, {
      ...query,
      maintain_type: 0,
    }),
};

/** The chip that was chosen last, in any tab. Tabs without chips send it too. */
let brand_id = '';
const lists: ReturnType<typeof list>[] = [];

async function askPage({ ask, groups }: MemberTab, pane: JQuery, paging: ServerRecord): Promise<RequestResult> {
  const chosen = () => pane.find('.kinds > .checked').attr('val');
  if (groups && chosen() === undefined) {
    const found = await groups();
    if (!found.success || !rowsOf(found.data).length) return { ...found, data: [] };
    // If a second tap on the tab was quicker, the chips are there already.
    if (chosen() === undefined) {
      const chips = draw($('<div class="kinds vek-ops line">').prependTo(pane), 'kind', rowsOf(found.data));
      brand_id = chips.children().first().addClass('checked').attr('val')!;
    }
  }
  return ask({ vip_id, dict_group_id: chosen() ?? brand_id, ...paging });
}

/** The lists below a member's figures. */
export const memberTabs = definePage({
  getTabs: (): MemberTab[] => [wardrobe, recommended, tags, care],

  drawTabs() {
    if (lists.length) return;
    const tabs = memberTabs.getTabs();
    $('.tabs').createVekTab({
      tabs: tabs.map(({ name, bar }, index) => ({ name, bar, attr: { index } })),
      borderBottom: true,
      onCreateTabContent(pane, { bar, attr }) {
        if (bar) draw(pane, bar);
        $(pane).append(html`<div class="list" id="tab${attr!.index}">`);
      },
      onTabClick: () => memberTabs.onTab(),
    });
    for (const [index, tab] of tabs.entries()) {
      const at = `#tab${index}`;
      lists.push(
        list({
          at,
          row: tab.row,
          fields: tab.fields,
          pageSize: 10,
          empty: '无数据',
          query: ({ page, size }) => ({ pageSize: size, pageIndex: page }),
          service: (paging) => askPage(tab, $(at).parent(), paging),
        }),
      );
    }
  },

  activeTab: (): number => $('.tabs .vektab.active').index(),

  /** Each tap on a tab loads its list anew. */
  onTab: (): void => memberTabs.refresh(),

  refresh: (): void => lists[memberTabs.activeTab()]?.reload(),

  /** Updates the list after a change in another page. The list stays where the user has scrolled to. */
  renewTab: (): void => lists[memberTabs.activeTab()]?.refresh(),

  onFilterItem(group: ServerRecord, chip: HTMLElement) {
    brand_id = text(group, 'company_id');
    chooseChip(chip);
    memberTabs.refresh();
  },

  openStyle: (style: ServerRecord) =>
    toStyleDetail(
      null,
      text(style, 'stycolver_id'),
      text(style, 'style_id'),
      text(style, 'stylever_id'),
      text(style, 'color_id'),
    ),
});
