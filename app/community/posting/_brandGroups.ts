import { isStoreUser, type RequestResult, type ServerRecord, Vek, VekApi } from 'core';
import { request, rowsOf, text } from 'kit';

interface BrandGroup extends ServerRecord {
  code: string;
  name: string;
  /** Whether the server chooses it for the person. */
  isChosen: boolean;
}

/**
 * The brand groups that the user can choose, or why there are none. Store users sell the brands of their store; what others
 * may choose from, each page asks in its own way.
 */
export async function askBrandGroups(askForOthers: () => Promise<RequestResult>): Promise<BrandGroup[] | string> {
  const service = 'keloBrelService.service.clothing.DepotByBrandGroupQueryService';
  const { success, msg, data } = await (isStoreUser()
    ? request(service, { depot_id: VekApi.getLoginUser().DEPARTID })
    : askForOthers());
  const rows = rowsOf(data).length ? rowsOf(data) : rowsOf(Vek.getVal(data, 'brandList', '1'));
  const groups = rows
    .map((row) => ({
      code: text(row, 'group_code'),
      name: text(row, 'group_name', 'brand_name'),
      isChosen: text(row, 'selected') === '1',
    }))
    .filter(({ code, name }) => code && name);
  return groups.length || success ? groups : msg || '获取品牌集合失败';
}
