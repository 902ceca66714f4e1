import { VekApi } from 'core';

/** What the list can be asked for, by the `query_type` and `query_type_sub` of its service. */
export interface View {
  name: string;
  type: string;
  sub: string;
}

const views = (type: string, ...names: string[]): View[] => names.map((name, at) => ({ name, type, sub: String(at) }));

/** The kinds of members that a store steers by. The first view has the members that are counted for the kind. */
export const kinds: { name: string; views: View[] }[] = [
  { name: '消费会员', views: views('3', '近30天消费', '近90天消费', '近半年消费') },
  { name: '休眠会员', views: views('4', '近半年无消费', '近90天无消费', '近30天无消费') },
  { name: '生日会员', views: views('2', '本月生日', '近30天生日', '今日生日') },
  { name: '关注会员', views: views('1', '已关注', '未关注') },
  {
    name: '返单计划',
    views: [
      { name: '待审批', type: '6', sub: '' },
      { name: '待总结', type: '7', sub: '' },
    ],
  },
  {
    name: '感动计划',
    views: [
      { name: '待审批', type: '8', sub: '' },
      { name: '待总结', type: '9', sub: '' },
    ],
  },
];

/** How many members the view has; empty when that can't be read. */
export async function countView({ type: query_type, sub: query_type_sub }: View): Promise<string> {
  const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
  const request = { depot_id, vip_extend_id, menu_type: 0, query_type, query_type_sub };
  const { success, data } = await VekApi.invoke('keloBrelService.service.vip.QueryVipHomePageNumsService', request, null, false);
  return success && VekApi.isNumber(data) ? String(data) : '';
}
