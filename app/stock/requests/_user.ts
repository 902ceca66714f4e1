import { VekApi } from 'core';
import { text } from 'kit';

export const ownStore = (): string => VekApi.getLoginUser().DEPARTID ?? '';

/** The store whose bill a page works on. */
export const billStore = (): string => text(device.page.params, 'depot_id') || ownStore();

/** The message when there is no bill to work on. */
export const noKey = '单据流水号不能为空';
