import { isStoreUser, type RequestResult, type ServerRecord, Vek, VekApi } from 'core';
import { request, rowsOf, text } from 'kit';

interface BrandGroup extends ServerRecord {
  code: string;
  name: string;
  /** Whether the server preselects this brand group. */
  isChosen: boolean;
}

/**
 * The brand groups that the user can choose, or the reason why there are none. Store users get the brands of their store; for
 * all others each page has its own request, `askForOthers`.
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
