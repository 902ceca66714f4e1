import { $, createRows, type ServerRecord } from 'core';
import { failureBlock, request, rowsOf } from 'kit';
import type { Params } from './_asking';

/** Closes the panel that opens below the search bar. */
export function closePanel(): void {
  $('.input-con .slide-ico.dw').trigger('click');
}

export interface Option extends ServerRecord {
  val: string;
  name: string;
  isChosen?: boolean;
}

const chip = '<div class="vek-op ${state}" val="${val}" tap="chooseOption">${name}</div>';

/** Fills the panel with chips. A tap on one runs the page's `chooseOption`. */
export function drawOptions(options: Option[]): void {
  $('.input-con .vek-ops')
    .empty()
    .append(createRows(chip, options, ({ isChosen }) => ({ state: isChosen ? 'checked' : '' })));
}

/** Fills the panel with the options that the server offers. While there are none, each opening asks again. */
export async function loadOptions(service: string, params: Params, read: (rows: ServerRecord[]) => Option[]): Promise<void> {
  const place = $('.input-con .vek-ops');
  const isFilled = () => place.children('.vek-op').length > 0;
  if (isFilled()) return;
  place.html('<div class="load-more loading"></div>');
  const { success, msg, data } = await request(service, params);
  if (isFilled()) return;
  const again = () => loadOptions(service, params, read);
  if (!success) place.empty().append(failureBlock('nodata failed', { msg: msg || '加载筛选列表失败' }, again));
  else if (rowsOf(data).length) drawOptions(read(rowsOf(data)));
  else place.html('<div class="nodata">暂无数据</div>');
}
