import { answer } from '../../runtime/callbacks';
import { format } from '../../runtime/dates';
import { userInfo } from '../../runtime/start';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { tellFailure } from '../../ui/toast';
import { VekApiUI } from '../../ui/VekApiUI';
import { shape } from '../../runtime/arguments';
import { recordOf, rowsOf } from '../../runtime/reading';

type Fields = Record<string, any>;
type OnRows = ((rows: ServerRecord[], result: RequestResult) => unknown) | null;

/** The record of a store, by default the user's. A failure is shown to the user, and the callback isn't called. */
export async function getDepotInfo(
  department_id: string | ((store: ServerRecord) => unknown) = userInfo?.DEPARTID ?? '',
  callback?: (store: ServerRecord) => unknown,
): Promise<ServerRecord | undefined> {
  if (typeof department_id === 'function') return getDepotInfo(undefined, department_id);
  const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DepotPartialMessage';
  const result = await VekApi.invoke(service, { department_id }, null, false);
  if (!result.success) {
    void VekApiUI.showToast(result.error || result.msg || '获取店铺信息失败');
    return undefined;
  }
  const store = recordOf(result.data) ?? {};
  answer(callback, store);
  return store;
}

/** The result is needed to tell a failure from a day or a store without shifts. */
type OnShifts = (shifts: ServerRecord[], result: RequestResult) => unknown;

/** The shifts of a store. */
export async function getDepotShifts(depotId?: string | OnShifts, callback?: OnShifts): Promise<ServerRecord[]> {
  if (typeof depotId === 'function') return getDepotShifts('', depotId);
  const service = 'keloBrelService.service.classesManage.QueryDepotVqShiftListService';
  return listAll(service, { depotId: depotId || userInfo?.DEPARTID }, callback);
}

/**
 * The shifts of the user on one day. The arguments are an optional store, the date, and a callback. By default the
 * store is the user's and the date is today.
 */
export async function getUserShifts(...args: (string | OnShifts | null | undefined)[]): Promise<ServerRecord[]> {
  const callback = args.find((value) => typeof value === 'function');
  const texts = args.filter((value) => typeof value !== 'function');
  const [depotId, date] = texts.length > 1 ? texts : ['', texts[0]];
  const day = { depotId: depotId || userInfo?.DEPARTID, date: date || format(new Date(), 'yyyy-MM-dd') };
  return listAll('keloOaBrelService.appservice.VQQueryDepotDayUserShiftService', day, callback);
}

/** The parameters that choose the stores for a request: by a search text, a management type, companies, or the stores' ids. */
export const getDepotV2Query = (options?: Fields): Fields =>
  VekApi.extend({ user_id: userInfo?.USERID, depot_check_name: '', manage_typeId: '', dealer_ids: '', depot_ids: '' }, options);

/** Makes a function that reads a list of the server. The defaults apply unless the page sets other values. */
const lister =
  (service: string, defaults: Fields) =>
  (options?: Fields | Complete, callback?: Complete): Promise<RequestResult> => {
    const [fields, complete] = shape<Complete>(options, callback);
    return VekApi.invoke(service, VekApi.extend({ user_id: userInfo?.USERID, ...defaults }, fields), complete);
  };

/**
 * Members. `select_type`: 1 new, 2 active, 3 with a birthday, 4 of high value. `order_column`: 1 last purchase, 2 card
 * opened, 3 spending; `order_type` "0" rises.
 */
export const getVipListV2 = lister('MiraBrelService.Vip.QueryVipListService', {
  select_type: '',
  check_name: '',
  vip_extend_id: '',
  order_column: '1',
  order_type: '1',
});

/** Reads the stores for which the user is responsible. */
export const getDepotListV2 = lister('MiraBrelService.depot.CheckUserBandingDepotService', {
  dealer_ids: '',
  depot_check_name: '',
  manage_typeId: '',
});

/** Reads the retail companies for which the user is responsible; all at once with `is_page` "0". */
export const getDepotCompany = lister('MiraBrelService.depot.CheckUserBandingDealerService', { checkName: '', is_page: '1' });

async function listAll(service: string, fields: Fields, callback?: OnRows): Promise<ServerRecord[]> {
  const result = await VekApi.invoke(service, fields);
  const rows = rowsOf(result.data);
  answer(callback, rows, result);
  return rows;
}

/** The ways in which stores are managed. */
export function getDepotManageType(options?: Fields | OnRows, callback?: OnRows): Promise<ServerRecord[]> {
  const [fields, call] = shape<OnRows>(options, callback);
  return listAll('MiraBrelService.depot.QueryDepotManageTypeService', VekApi.extend({ user_id: userInfo?.USERID }, fields), call);
}

/** The types of member cards; with `dealer_ids` only those of some companies. */
export function getCardTypeList(options?: Fields | OnRows, callback?: OnRows): Promise<ServerRecord[]> {
  const [{ dealer_ids, ...fields }, call] = shape<OnRows>(options, callback);
  return listAll('MiraBrelService.Vip.QueryCardTypeService', dealer_ids ? { ...fields, dealer_ids } : fields, call);
}

const inspections =
  (name: string, defaults: Fields) =>
  (fields?: Fields, callback?: Complete): Promise<RequestResult> =>
    VekApi.invoke(
      `MiraBrelService.patrol.${name}`,
      VekApi.extend({ department_id: '', search: '', ...defaults }, fields),
      callback,
    );

const any = '-2';
const firstPage = { pageIndex: 1, pageSize: 15 };

/** Inspections of a store. "-2" stands for any value. */
export const checkDepot = {
  /**
   * The inspections in the past. `state_value`: 1 to be corrected, 2 to be reviewed, 3 corrected, 4 nothing to correct.
   * `if_all`: 1 planned, 2 unplanned.
   */
  getHistory: inspections('PageQueryCheckHistoryByDepotService', {
    ...firstPage,
    beg_date: any,
    end_date: any,
    state_value: any,
    ch_item_id: any,
    plan_id: any,
    if_all: any,
  }),
  /** The plans for inspections; with `if_filter` "1" also those of other users and stores. */
  getDepotCheckPlans: inspections('PageQueryCheckPlanListService', { ...firstPage, if_filter: '0' }),
  getDepotQuestionItems: inspections('QueryPatrolItemListService', {}),
};

export const depot = {
  /** Adds a store to the user's favourites ("0"), or removes it ("1"). True after a success; a failure is shown to the user. */
  async updateCollection(depot_id: string, status: string | number, callback?: () => unknown): Promise<boolean> {
    const act = { 0: '收藏店铺', 1: '取消收藏店铺' }[String(status)];
    const fault = !depot_id ? '店铺编号不能为空' : act ? '' : '状态值只能为0、1';
    if (fault) {
      void VekApiUI.showToast(fault);
      return false;
    }
    const { success, unanswered } = await VekApi.invoke('MiraBrelService.depot.UpdateDepotCollectionStatusService', {
      user_id: userInfo?.USERID,
      depot_id,
      status,
    });
    if (success) answer(callback);
    else void tellFailure({ unanswered }, `${act}失败`);
    return success;
  },
};

/**
 * A copy of the fields. With `drop` a later field replaces an earlier one of the same name in another spelling:
 * `depot_id` replaces `depotId`.
 */
export function getServiceParams(fields: Fields, _date?: unknown, _store?: unknown, drop?: boolean): Fields {
  const copy: Fields = {};
  for (const [name, value] of Object.entries(fields ?? {})) {
    const spellings = [name.toLowerCase(), name.replaceAll('_', '').toLowerCase()];
    if (drop === true) for (const former of Object.keys(copy)) if (spellings.includes(former.toLowerCase())) delete copy[former];
    copy[name] = value;
  }
  return copy;
}
