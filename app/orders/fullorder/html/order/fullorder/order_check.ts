/*
 * Checks a pick order by scanning its pieces. Codes from the scanner and from the box both go
 * through `getScanner`, which sends the scan and then reads the lines again, so the counts shown
 * are the server's. `confirmCheck` closes the check, prints the waybill if the switch `split` is
 * on, and leaves.
 */
import { $, bindNumber, definePage, openScanner, selectText, Vek, VekApiUI } from 'core';
import { form, recordOf, save, text } from 'kit';
import { finish } from '../../../../../stock/shared/changes';
import { linesLoader } from '../../../../_loading';
import { ownStore } from '../../../../_user';
import { scannedRow, sendScan } from '../../../_scanning';
import { ofPickOrder } from '../../../_services';

const { order } = device.page.params;
const picksub_id = text(device.page.params, 'picksub_id');

/** Whether the server has taken the check, which it does only once. If only the waybill fails, only that is sent again. */
let isChecked = false;

const loadLines = linesLoader({
  at: '.list',
  service: `${ofPickOrder}/EC_Output_DepotPickClothingById`,
  params: { department_id: ownStore(), picksub_id },
  fields: (line) => ({ row: scannedRow(line) }),
  missing: '暂无数据，点击重新获取',
  // Without lines there is nothing to check, so the elements that need them are hidden.
  loaded: (lines) => void $('.with-lines').toggleClass('dn', !lines.length),
});

/** An order leaves in one parcel at least. */
const parcels = () => String(Math.max(1, Vek.getFloatValue(form.value('cut_nums'))));

async function confirmCheck(): Promise<void> {
  if (!isChecked) {
    const service = `${ofPickOrder}/EC_Upd_DepotPickScanSure`;
    const texts = { confirm: '确定商品验货已完成？', failed: '商品验货失败' };
    // The page doesn't compare the counts itself. The server refuses the check while pieces are
    // missing, and then the clerk can go on scanning.
    const checked = await save({ service, params: { picksub_id }, ...texts });
    if (!checked) return;
    isChecked = true;
    // The opener is told before the waybill is tried, because the order has changed even if that
    // fails. The `{}` matters: `undefined` would count as no answer, and the list wouldn't be
    // refreshed.
    VekApiUI.answer(recordOf(checked.data) ?? {});
  }
  if (form.value('split') === '1') {
    const params = { picksub_id, logistics_id: text(order, 'LOGISTICS_ID'), ship_id: text(order, 'SHIP_ID') };
    const printing = { service: `${ofPickOrder}/EC_Upd_DepotPickPrintLogistics`, params, failed: '更新订单信息失败' };
    if (!(await save({ ...printing, repeatable: true }))) return;
  }
  device.windows.close();
}

/** Every piece of a pick order is scanned before it is packed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    bindNumber(form.field('cut_nums')[0], { min: 1, max: 99, default: 1, decimal: 0 });
    // A typed 0 becomes 1 when the clerk leaves the field.
    form.field('cut_nums').on('blur', () => form.fill('cut_nums', parcels()));
    VekApiUI.bindInput('input', {
      onfocus: selectText,
      onkeyup({ key }) {
        if (key !== 'Enter') return;
        this.blur();
        // Enter in another field, such as the number of parcels, just leaves it and scans nothing.
        if (this.id === 'code') void page.getScanner(this.value);
      },
    });
    void loadLines();
  },

  scan: () => void openScanner((code) => page.getScanner(code)),

  async getScanner(code: unknown) {
    const clothing_id = typeof code === 'string' && code.trim();
    if (!clothing_id) return;
    // The code stays in the box, so pressing Enter again scans another piece of the same SKU.
    $('#code').val(clothing_id);
    const params = { picksub_id, clothing_id, scan_nums: 1, cut_nums: parcels() };
    if (await sendScan(`${ofPickOrder}/EC_Upd_DepotPickClothingScan`, params, '更新商品扫描数量失败')) await loadLines();
  },

  onKeyBackCall: finish,
  cancel: () => device.windows.close(),
  confirm: confirmCheck,
});
