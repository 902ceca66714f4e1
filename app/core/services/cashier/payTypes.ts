import { answer } from '../../runtime/callbacks';
import type { ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask, tell } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { rowsOf } from '../../runtime/reading';
import { getDepotInfo } from '../stores/stores';

const uses = ['PC', 'MAKEUP', 'MOBILE', 'PRESALE', 'VIP_PURSE'];

interface PayTypeChoice {
  PAY_TYPE: string;
  PAY_TYPE_NAME: string;
  /** 1: this pay type is chosen at first. */
  DEFAULT: number;
  ORDER: number;
}

interface PayTypeOptions {
  /**
   * What the customer pays for: MOBILE a sale in this app (default), MAKEUP a past sale, PC a sale at the till, PRESALE
   * a presale, VIP_PURSE a wallet top-up.
   */
  type?: string;
  title?: string;
  msg?: string;
  amount?: number | string;
  /** The choices in place of the store's own pay types. */
  paytypes?: PayTypeChoice[];
}

type Callback<T> = ((value: T) => unknown) | null;

/**
 * The pay types of a store, found by its code, or of the user's own store; empty after a failure. Undefined when the
 * store's record could not be loaded.
 */
export async function getDepotPayType(
  depot_code?: string | Callback<ServerRecord[]>,
  callback?: Callback<ServerRecord[]>,
): Promise<ServerRecord[] | undefined> {
  if (typeof depot_code === 'function') return getDepotPayType('', depot_code);
  const store = depot_code ? { DEPARTMENT_USER_ID: depot_code } : await getDepotInfo();
  if (!store) return undefined;
  const v1 = { pageIndex: 0, pageSize: 1_000_000, depot_code: VekApi.getVal(store, 'DEPARTMENT_USER_ID', '1') ?? '' };
  const { success, data } = await VekApi.invokeV3Java('miraBillsCheckoutService.QueryDepotPayType', { v1 });
  const types = success ? rowsOf(data) : [];
  answer(callback, types);
  return types;
}

async function offeredFor(use: string): Promise<PayTypeChoice[] | undefined> {
  const read = (row: ServerRecord, field: string) => VekApi.getVal(row, field, '1');
  return (await getDepotPayType())
    ?.filter((row) => String(read(row, `${use}_SHOW`)) === '1')
    .map((row) => ({
      PAY_TYPE: read(row, 'PAY_TYPE') || '',
      PAY_TYPE_NAME: read(row, 'PAY_TYPE_NAME') || read(row, 'DICT_NAME') || '',
      DEFAULT: VekApi.getFloatValue(read(row, `DEFAULT_${use}`)),
      ORDER: VekApi.getFloatValue(read(row, 'SHOW_ORDER')),
    }))
    .sort((one, other) => one.ORDER - other.ORDER);
}

/** Lets the user choose how the customer pays. */
export async function toChoosePayTypes(
  options?: PayTypeOptions | Callback<PayTypeChoice>,
  callback?: Callback<PayTypeChoice>,
): Promise<PayTypeChoice | undefined> {
  if (typeof options === 'function') return toChoosePayTypes({}, options);
  const use = VekApi.getVal(options, 'type', true) || 'MOBILE';
  if (!uses.includes(use)) {
    void VekApiUI.showToast(
      `获取店铺支付方式配置失败，未知的设置类型${use}，只支持类型：MAKEUP【零售补录】、MOBILE【手机收银】` +
        '、PC【POS收银】、PRESALE【预售】、VIP_PURSE【会员钱包充值】',
    );
    return undefined;
  }
  const paytypes = VekApi.isArray(options?.paytypes) ? options.paytypes : await offeredFor(use);
  if (!paytypes) return undefined;
  if (!paytypes.length) {
    void VekApiUI.showToast('获取店铺支付方式失败，或尚未配置支付方式');
    return undefined;
  }
  const params = { ...options, paytypes };
  return tell(ask<PayTypeChoice>({ url: 'html/UI/choose_pay_type', name: 'choose_pay_type', params }), callback ?? undefined);
}
