import { type RequestResult, type ServerRecord, VekApi } from 'core';
import { record } from 'kit';

/** The parameters that name the promotion in every request about its settings. */
export const itemKey = () => ({
  depot_id: VekApi.getLoginUser().DEPARTID,
  P0742_ID: device.page.params.item_id,
  PROMOTIONS_ID: device.page.params.promotions_id,
});

/** The parameters for a page of 20 rows, as the old codes want them. */
export const pageKeys = ({ page: pageIndex, size: pageSize, start, end }: Record<'page' | 'size' | 'start' | 'end', number>) => ({
  pageIndex,
  pageSize,
  start,
  end,
});

/** Turns an old code without paging into a service. For these codes every status above 0 is a success, not only 1. */
export const ofItem =
  (code: string) =>
  async (params: ServerRecord): Promise<RequestResult> => {
    const { status, msg, obj, unanswered } = await VekApi.invokeOld(code, params);
    return { success: Number(status) > 0, msg, data: obj, unanswered };
  };

/** Shows the promotion's settings by the page's template "record". */
export const showSettings = (fields: (settings: ServerRecord) => ServerRecord, loaded: (settings: ServerRecord) => void): void =>
  void record({ service: ofItem('B8Z2'), query: itemKey(), fields, loaded });
