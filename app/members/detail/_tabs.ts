import { $, createRows, definePage, getTemplateHtml, html, type ServerRecord, toStyleDetail, VekApi } from 'core';
import { list, money, text } from 'kit';

interface MemberTab {
  name: string;
  service(): string;
  /** Id of the rows' template. */
  row: string;
  fields?: (record: ServerRecord) => ServerRecord;
  query?: ServerRecord;
}

const vip_id = String(device.page.params.vip_id ?? '');
const [daily, yearly] = ['-1001', '-1002'];
const careKinds = [
  { company_id: daily, company_name: '日常维护' },
  { company_id: yearly, company_name: '365维护' },
];
const ways: Record<string, string> = { 1: '短信沟通', 2: '微信沟通', 3: '电话回访', 4: '线下沟通' };
const tag = '<div class="fact"><span>${type_name}</span><b>${option_datavalue}</b></div>';

/** The kind of care records that was chosen last. The services of all tabs are told it. */
let brand_id = '';
const lists: ReturnType<typeof list>[] = [];

const priced = (style: ServerRecord) => ({ clothing_jprice: money(text(style, 'clothing_jprice')) });

const tabs: MemberTab[] = [
  {
    name: '衣橱',
    row: 'style',
    fields: priced,
    service: () => 'keloBrelService.service.vip.VipWardrobeService',
    query: { vip_code: vip_id, vipId: vip_id },
  },
  { name: '为TA推荐', row: 'style', fields: priced, service: () => 'com.kelo.app.service.vip.ChooseForVipDaoService' },
  {
    name: '标签',
    row: 'tags',
    service: () => 'com.kelo.app.service.vip.QeryVipLableListService',
    fields: (group) => ({ mList: getTemplateHtml(tag, VekApi.getVal(group, 'mList', '1')) }),
  },
  {
    name: '维护纪录',
    row: 'care',
    query: { maintain_type: 0 },
    service: () =>
      brand_id === daily
        ? 'keloBrelService.vipMaintain.QueryVipMaintainRecordListService'
        : 'keloBrelService.service.vip.QueryVipRemarksService',
    fields: (record) => ({
      user_img: text(record, 'user_img', 'clerk_img'),
      user_name: text(record, 'user_name', 'clerk_name'),
      wh_type: `${text(record, 'type_discribe') || (ways[text(record, 'wh_type')] ?? '到店')}:`,
      wh_content: text(record, 'wh_content', 'maintain_content'),
    }),
  },
];

/** The lists below a member's figures. */
export const memberTabs = definePage({
  getTabNames: (): string[] => tabs.map(({ name }) => name),

  drawTabs() {
    $('.tabs').createVekTab({
      tabs: memberTabs.getTabNames().map((name, index) => ({ name, attr: { index } })),
      borderBottom: true,
      onCreateTabContent: (pane, { attr }) => void $(pane).append(html`<div class="list" id="tab${attr!.index}">`),
      onTabClick: (_, pane) => memberTabs.onTab($(pane)),
    });
    for (const [at, { service, row, fields, query }] of tabs.entries()) {
      lists.push(
        list({
          at: `#tab${at}`,
          row,
          fields,
          pageSize: 10,
          empty: '无数据',
          query: ({ page, size }) => ({ pageIndex: page, pageSize: size, vip_id, dict_group_id: brand_id, ...query }),
          service: (asked) => VekApi.invoke(service(), asked),
        }),
      );
    }
  },

  /** Each tap on a tab loads its list anew. */
  onTab(pane: JQuery) {
    if (tabs[pane.index()]!.row === 'care' && !brand_id) {
      const kinds = createRows($('#kind').html(), careKinds);
      $('<div class="kinds vek-ops line">').append(kinds).prependTo(pane);
      memberTabs.onFilterItem(careKinds[0]!, kinds[0]!);
    } else {
      memberTabs.refresh();
    }
  },

  onFilterItem({ company_id }: ServerRecord, item: HTMLElement) {
    brand_id = company_id;
    $(item).addClass('checked').siblings().removeClass('checked');
    memberTabs.refresh();
  },

  refresh: () => lists[$('.tabs .vektab.active').index()]?.reload(),

  openStyle: (style: ServerRecord) =>
    toStyleDetail(
      null,
      text(style, 'stycolver_id'),
      text(style, 'style_id'),
      text(style, 'stylever_id'),
      text(style, 'color_id'),
    ),
});
