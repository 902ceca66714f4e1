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

/** A store's record, by default of the user's store. A failure is shown; the callback is not called then. */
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

/** The result tells a failure from a day or a store without shifts. */
type OnShifts = (shifts: ServerRecord[], result: RequestResult) => unknown;

/** The shifts that a store works in. */
export async function getDepotShifts(depotId?: string | OnShifts, callback?: OnShifts): Promise<ServerRecord[]> {
  if (typeof depotId === 'function') return getDepotShifts('', depotId);
  const service = 'keloBrelService.service.classesManage.QueryDepotVqShiftListService';
  return listAll(service, { depotId: depotId || userInfo?.DEPARTID }, callback);
}

/** The shifts that the user works on a day: of his store unless another stands before the date, and today without one. */
export async function getUserShifts(...args: (string | OnShifts | null | undefined)[]): Promise<ServerRecord[]> {
  const callback = args.find((value) => typeof value === 'function');
  const texts = args.filter((value) => typeof value !== 'function');
  const [depotId, date] = texts.length > 1 ? texts : ['', texts[0]];
  const day = { depotId: depotId || userInfo?.DEPARTID, date: date || format(new Date(), 'yyyy-MM-dd') };
  return listAll('keloOaBrelService.appservice.VQQueryDepotDayUserShiftService', day, callback);
}

/** Which stores a request is about: those of a search, a management type, companies, or the stores themselves. */
export const getDepotV2Query = (options?: Fields): Fields =>
  VekApi.extend({ user_id: userInfo?.USERID, depot_check_name: '', manage_typeId: '', dealer_ids: '', depot_ids: '' }, options);

/** One list of the server, with what is asked for unless the page says otherwise. */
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

/** The stores that the user looks after. */
export const getDepotListV2 = lister('MiraBrelService.depot.CheckUserBandingDepotService', {
  dealer_ids: '',
  depot_check_name: '',
  manage_typeId: '',
});

/** The retail companies that the user looks after; all at once with `is_page` "0". */
export const getDepotCompany = lister('MiraBrelService.depot.CheckUserBandingDealerService', { checkName: '', is_page: '1' });

async function listAll(service: string, fields: Fields, callback?: OnRows): Promise<ServerRecord[]> {
  const result = await VekApi.invoke(service, fields);
  const rows = rowsOf(result.data);
  answer(callback, rows, result);
  return rows;
}

/** The ways in which stores are run. */
export function getDepotManageType(options?: Fields | OnRows, callback?: OnRows): Promise<ServerRecord[]> {
  const [fields, call] = shape<OnRows>(options, callback);
  return listAll('MiraBrelService.depot.QueryDepotManageTypeService', VekApi.extend({ user_id: userInfo?.USERID }, fields), call);
}

/** The kinds of member cards, of some companies when `dealer_ids` names them. */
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

/** Inspections of a store. "-2" stands for any. */
export const checkDepot = {
  /** `state_value`: 1 to be mended, 2 to be reviewed, 3 mended, 4 nothing to mend; `if_all`: 1 planned, 2 free ones. */
  getHistory: inspections('PageQueryCheckHistoryByDepotService', {
    ...firstPage,
    beg_date: any,
    end_date: any,
    state_value: any,
    ch_item_id: any,
    plan_id: any,
    if_all: any,
  }),
  /** With `if_filter` "1" also plans of other users and stores. */
  getDepotCheckPlans: inspections('PageQueryCheckPlanListService', { ...firstPage, if_filter: '0' }),
  getDepotQuestionItems: inspections('QueryPatrolItemListService', {}),
};

export const depot = {
  /** Makes a store a favourite of the user ("0"), or no longer one ("1"). True when it worked; a failure is shown. */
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

/** A copy of the fields. With `drop` a name takes the place of an earlier spelling: `depot_id` that of `depotId`. */
export function getServiceParams(fields: Fields, _date?: unknown, _store?: unknown, drop?: boolean): Fields {
  const copy: Fields = {};
  for (const [name, value] of Object.entries(fields ?? {})) {
    const spellings = [name.toLowerCase(), name.replaceAll('_', '').toLowerCase()];
    if (drop === true) for (const former of Object.keys(copy)) if (spellings.includes(former.toLowerCase())) delete copy[former];
    copy[name] = value;
  }
  return copy;
}
