import { html, type Markup, type ServerRecord } from 'core';
import { covered, number, text } from 'kit';
import { sendPiece } from '../../stock/shared/changes';
import { goodsOf } from '../_goods';

/**
 * Sends the scan of one piece, after the earlier ones. Its page has `finish` as its `onKeyBackCall`: otherwise scans that still
 * wait would be lost when the clerk leaves.
 */
export const sendScan = (service: string, params: ServerRecord, failed: string): Promise<boolean> =>
  covered(sendPiece({ service, params, failed }));

/** A line with how many of its pieces have been scanned. */
export function scannedRow(line: ServerRecord, more?: Markup): Markup {
  const [scanned, pieces] = [number(line, 'SCAN_NUMS'), number(line, 'ordersub_nums')];
  const isDone = pieces > 0 && scanned >= pieces;
  return html`<div class="row top">
    ${goodsOf(line, html`<div class="row-line">${text(line, 'CLOTHING_ID')}</div>${more}`)}
    <div class="row-side"><b class="figure scanned">${scanned}/${pieces}</b><i class="tag ${isDone ? 'success' : 'waiting'}">${isDone ? '已扫完' : '待扫描'}</i></div>
  </div>`;
}
