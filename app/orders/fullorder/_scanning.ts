import { html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { covered, number, queue, request, text } from 'kit';
import { goodsOf } from '../_goods';

const scans = queue();

/**
 * Sends one piece's scan. A quick hand's next scan is no second tap: it waits its turn. True when it may have counted, as
 * it may when the answer is lost: who doesn't see that scans the piece again, and the parcel leaves one short.
 */
export const sendScan = (service: string, params: ServerRecord, failed: string): Promise<boolean> =>
  scans.run(async () => {
    VekApiUI.loader.show();
    const { success, msg, unanswered = false } = await request(service, params);
    if (!success) void VekApiUI.showToast(unanswered ? '没有收到答复，请核对已扫数量' : msg || failed);
    return success || unanswered;
  });

/** The window's header calls this before it closes, and waits: pieces that are still in the queue would be lost with the page. */
export async function awaitScans(): Promise<boolean> {
  await covered(scans.ended());
  return true;
}

/** A line with how many of its pieces have been scanned. */
export function scannedRow(line: ServerRecord, more?: Markup): Markup {
  const [scanned, pieces] = [number(line, 'SCAN_NUMS'), number(line, 'ordersub_nums')];
  const isDone = pieces > 0 && scanned >= pieces;
  return html`<div class="row top">
    ${goodsOf(line, html`<div class="row-line">${text(line, 'CLOTHING_ID')}</div>${more}`)}
    <div class="row-side"><b class="figure scanned">${scanned}/${pieces}</b><i class="tag ${isDone ? 'success' : 'waiting'}">${isDone ? '已扫完' : '待扫描'}</i></div>
  </div>`;
}
