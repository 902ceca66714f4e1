import { api } from '../../runtime/api';
import { answer } from '../../runtime/callbacks';
import { invoke } from '../../runtime/forms';
import { getVal } from '../../runtime/records';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { isArray, isFunction, isObject } from '../../runtime/values';
import { loader } from '../../ui/loader';

export const stock = {
  /** Reads the colours and sizes of a style in one version. The first argument may also be a record with all ids. */
  getByStyleverId(
    style_id: string | ServerRecord,
    stylever_id?: string | Complete,
    department_id?: string | Complete,
    callback?: Complete,
  ): Promise<RequestResult> {
    const method = 'com.kelo.app.service_style.QueryStyleColorAndSizeService';
    if (isObject(style_id)) return invoke(method, style_id, stylever_id as Complete);
    if (isFunction(department_id)) return invoke(method, { style_id, stylever_id }, department_id);
    return invoke(method, { style_id, stylever_id, department_id }, callback);
  },

  /** Reads the stock of a style colour, by its id or by a record with `stycolver_id`, `depot_id` and a period. */
  async getStocks(stycolver_id: string | ServerRecord, callback?: Complete): Promise<RequestResult> {
    // The long time limit is needed because the server counts the sales of the whole period.
    const request = isObject(stycolver_id)
      ? { ...stycolver_id }
      : { stycolver_id, depot_id: '', begDate: '', endDate: '', timeout: 300_000 };
    request.depot_id ||= api.getLoginUser().DEPARTID;
    if (!request.stycolver_id || !request.depot_id) {
      const refusal = { success: false, msg: '缺少必要参数', data: undefined };
      answer(callback, refusal);
      return refusal;
    }
    loader.show();
    return invoke('com.kelo.app.service.stock.QueryStycolverStockService', request, callback);
  },
};

interface StyleInfo {
  stylevers: ServerRecord[];
  colors: ServerRecord[];
  sizes: ServerRecord[];
}

export const style = {
  /** Versions, colours and sizes of a style; empty lists after a failure. */
  async getInfoByStyleID(
    style_id: string,
    depot_id: string,
    callback?: ((info: StyleInfo, result: RequestResult) => unknown) | null,
  ): Promise<StyleInfo> {
    loader.show();
    const result = await invoke('keloBrelService.service_style.QueryStyleColorAndSizeByStyleIdService', { style_id, depot_id });
    const [stylevers, colors, sizes] = ['stylever_List', 'color_List', 'size_List'].map((name) => {
      const list = getVal(result.data, name, '1');
      return isArray(list) ? list : [];
    });
    const info = { stylevers: stylevers!, colors: colors!, sizes: sizes! };
    answer(callback, info, result);
    return info;
  },

  /** The style id for a scanned SKU code. A code that the server doesn't know comes back unchanged. */
  async getInfoByClothingID(clothing_id: string, callback?: ((style_id: string, data: any) => unknown) | null): Promise<string> {
    loader.show();
    const { data } = await invoke('keloBrelService.service.clothing.ClothingIdQueryProductInfoService', { clothing_id });
    const style_id = getVal(data, 'style_id', '1') || getVal(data, 'stycolver_id', '1') || clothing_id;
    answer(callback, style_id, data);
    return style_id;
  },
};
