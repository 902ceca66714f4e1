import { answer } from '../../runtime/callbacks';
import { format } from '../../runtime/dates';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { recordOf } from '../../runtime/reading';

type Fields = Record<string, any>;
type Found = ((member: ServerRecord | false, msg?: string) => unknown) | null;

/** The member that a search has found; false if there is none, with the reason for the callback. */
function found({ success, data, error, msg }: RequestResult, failure: string, callback?: Found): ServerRecord | false {
  const member = success && recordOf(data);
  if (!member || VekApi.isJSONNull(member)) {
    answer(callback, false, error || msg || failure);
    return false;
  }
  answer(callback, member);
  return member;
}

export const vip = {
  /** `vip_photo` is the path of an uploaded picture. */
  updatePhoto: ({ vip_id, vip_photo }: Fields, callback?: Complete): Promise<RequestResult> =>
    VekApi.invoke('keloBrelService.service.vip.VipPhotoUpdateService', { vip_id, vip_photo }, callback),

  /**
   * Records that the user has looked after members: one record for each id in `vip_id`, joined with ",". `wh_type`: 1
   * SMS, 2 WeChat, 3 phone, 4 talk, 5 visit to the store. After the first failure no more records are saved. `fail`
   * then gets the remaining ids, with which the call can be repeated, and the server's reply.
   */
  async addConcern(
    fields: Fields,
    callback?: (() => unknown) | null,
    fail?: ((left: string, result: RequestResult) => unknown) | null,
    onSaved?: ((vip_id: string) => unknown) | null,
  ): Promise<boolean> {
    const { DEPARTID, USERID, USERNAME } = VekApi.getLoginUser();
    const now = format(new Date(), 'yyyy-MM-dd HH:mm:ss');
    const record = VekApi.extend(
      {
        depot_id: DEPARTID,
        clerk_id: USERID,
        wh_name: USERNAME,
        vip_id: '',
        ywh_time: now,
        wh_content: '',
        wh_time: now,
        timely: '0',
        wh_type: '',
        valid_status: '0',
        task_id: '',
        ref_id: '',
        wh_status: '',
        call_time: '0',
        wh_remark: '',
      },
      fields,
    );
    const ids = String(VekApi.getVal(fields, 'vip_id', '1') ?? '')
      .split(',')
      .filter(Boolean);
    if (!ids.length) return false;
    for (const [at, vip_id] of ids.entries()) {
      VekApiUI.loader.show();
      const result = await VekApi.invoke('MiraBrelService.Vip.SaveVipCareRecordService', { ...record, vip_id });
      if (!result.success) {
        answer(fail, ids.slice(at).join(), result);
        return false;
      }
      answer(onSaved, vip_id);
    }
    answer(callback);
    return true;
  },

  /** Finds a member by id, card number or mobile, in `query_value` or `vip_id`. */
  async getVipInfoV3(query: Fields | string, callback?: Found): Promise<ServerRecord | false> {
    const { vip_id, ...fields } = VekApi.getJson(query);
    const v1 = VekApi.extend({ query_value: '', department_id: VekApi.getLoginUser().DEPARTID, query_type: 0 }, fields);
    if (vip_id) v1.query_value = vip_id;
    const service = 'miraBillsVipService.vip.archives.QueryVipInforByUniversalProperties';
    return found(await VekApi.invokeV3Java(service, { v1 }), '获取VIP信息失败', callback);
  },

  async getVipInfo(query: Fields | string, callback?: Found): Promise<ServerRecord | false> {
    const result = await VekApi.invoke('com.kelo.app.service.vip.GetVipDataDaoService', VekApi.getJson(query));
    return found(result, '查询会员基本信息失败', callback);
  },

  /**
   * Searches members by name, card number or mobile. `query_type`: 1 the store's members, 2 all members, anything else
   * those of related stores.
   */
  queryVipByKey(query: Fields | string, callback?: Complete): Promise<RequestResult> {
    const { DEPARTID } = VekApi.getLoginUser();
    const defaults = { search: '', pageIndex: 1, pageSize: 10, department_id: DEPARTID, query_type: 1 };
    const service = 'keloBrelService.service.vip.PageQueryVipListWithoutDepotService';
    return VekApi.invoke(service, VekApi.extend(defaults, VekApi.getJson(query)), callback);
  },
};

/** Lets the user add a care record for a member by hand. */
export async function toAddWhRecord(member: ServerRecord, callback?: (() => unknown) | null): Promise<boolean> {
  const vip_id = VekApi.getVal(member, 'vip_id', '1');
  if (!vip_id) return false;
  const saved = await ask({
    url: 'base',
    name: 'addVipWhRecord',
    inWindow: true,
    eventName: 'onAddVipWhRecord',
    params: {
      title: VekApi.appConfig().channel === 'vuq' ? '添加维护记录' : '添加关怀记录',
      content: 'html/vip/concern/add',
      footer_file: 'html/templates/foot_confirm_btn',
      footerSureBtnText: '提交',
      vip_id,
      vip_info: member,
    },
  });
  if (saved === undefined) return false;
  answer(callback);
  return true;
}

/** Opens the page of a member. `element` is the tapped one: its row tells whether the user follows the member. */
export function toVipDetail(element: Element | JQuery | null, vip_id: string, depot_id?: string, vip_phone?: string): void {
  if (!vip_id) return;
  const row = element && ('jquery' in element ? element[0] : element)?.closest('.vip-list-item');
  VekApiUI.openWindow('base', 'vipDetailWin', {
    title: '会员详情',
    content: 'html/vip/index',
    vip_id,
    concern: row?.getAttribute('concern') ?? undefined,
    isShowBtns: false,
    department_id: depot_id,
    vip_phone,
  });
}
