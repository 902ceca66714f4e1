import { $, createRows, definePage, loadImageUrl, VekApi, VekApiUI } from 'core';
import { callByCode } from '../_sale';

export const goods = definePage({
  async drawGoods() {
    const { success, msg, data } = await callByCode('B475');
    if (!success) return void $('.goods').removeClass('loading').html($('<div class="hint warning">').text(msg || '获取收银货品列表失败')[0]!);
    const rows = createRows(VekApiUI.getTemplateByID('line'), Array.isArray(data) ? data : [], (line) => ({
      price: VekApi.getFloatValue(VekApi.getVal(line, 'BILLSUB_SPRICE', '1')),
      isGift: String(VekApi.getVal(line, 'BILLSUB_FREE', '1')) === '1',
    }));
    $('.goods').removeClass('loading').empty().append(rows);
    loadImageUrl(rows);
  },
});
