import { $, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, recordOf, request } from 'kit';

/**
 * Asks for the record that a block of field rows shows. When it can't be had, the reason takes the rows' place, with
 * another try: an empty row would say that there is nothing.
 */
export async function loadRows(
  at: string,
  service: string,
  params: ServerRecord,
  failure: string,
  show: (record?: ServerRecord) => void,
): Promise<void> {
  // Nobody may write over a field before he sees what stands there.
  VekApiUI.loader.show();
  const { success, data, msg } = await request(service, params);
  const rows = $(at);
  rows.children('.nodata').remove();
  rows.children('.form-row').toggleClass('dn', !success);
  if (success) return show(recordOf(data));
  const retry = () => loadRows(at, service, params, failure, show);
  failureBlock('nodata failed', { msg: msg || failure }, retry).appendTo(rows);
}
