import { getTemplateHtml, VekApi, type ServerRecord } from 'core';
import { read } from '../_facts';

interface MemberTab {
  name: string;
  service: string;
  /** Id of the rows' template. */
  row: string;
  fields?: (record: ServerRecord) => ServerRecord;
  query?: (vip_id: string) => ServerRecord;
}

const ways: Record<string, string> = { 1: '短信沟通', 2: '微信沟通', 3: '电话回访', 4: '线下沟通' };
const firstOf = (record: ServerRecord, ...names: string[]) => names.map((name) => read(record, name)).find(Boolean) ?? '';

const care = (name: string, service: string, dict_group_id: string): MemberTab => ({
  name, service, row: 'care',
  query: () => ({ dict_group_id, maintain_type: 0 }),
  fields: (record) => ({
    photo: firstOf(record, 'user_img', 'clerk_img'),
    clerk: firstOf(record, 'user_name', 'clerk_name'),
    way: read(record, 'type_discribe') || (ways[read(record, 'wh_type')] ?? '到店'),
    text: firstOf(record, 'wh_content', 'maintain_content'),
  }),
});

const tag = '<div class="fact"><span>${type_name}</span><b>${option_datavalue}</b></div>';

/** The lists below a member's figures. */
export const tabs: MemberTab[] = [
  { name: '衣橱', row: 'style', service: 'keloBrelService.service.vip.VipWardrobeService', query: (vip_id) => ({ vip_code: vip_id, vipId: vip_id }) },
  { name: '为TA推荐', row: 'style', service: 'com.kelo.app.service.vip.ChooseForVipDaoService' },
  {
    name: '标签', row: 'tags', service: 'com.kelo.app.service.vip.QeryVipLableListService',
    fields: (group) => ({ tags: getTemplateHtml(tag, VekApi.getVal(group, 'mList', '1')) }),
  },
  care('维护纪录', 'keloBrelService.vipMaintain.QueryVipMaintainRecordListService', '-1001'),
  care('365维护', 'keloBrelService.service.vip.QueryVipRemarksService', '-1002'),
];
