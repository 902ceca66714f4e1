import { $, definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, PopUp, rowsOf, text } from 'kit';

const { sales } = device.page.params;

function modeChip(promotion: ServerRecord, mode: ServerRecord) {
  const [p0742_id, promotions_id] = ['p0742_id', 'promotions_id'].map((id) => text(mode, id) || text(promotion, id));
  return html`<div class="vek-op" tap="onVekOpClick" repeat p0742_id="${p0742_id}" promotions_id="${promotions_id}" val="${text(mode, 'mode_id')}">${text(mode, 'mode_name')}</div>`;
}

/** Asks which of the store's promotions to share with a photo show. */
export const page = definePage({
  ready() {
    // The dialog closes only by its buttons: if a tap beside it closed it, the share would be lost.
    PopUp.open(page.hide);
    draw('.promotions', 'promotion', rowsOf(sales), (promotion) => {
      const [begin, end] = ['promotions_begdate', 'promotions_enddate'].map((name) => dayOf(text(promotion, name)).slice(5));
      const modes = rowsOf(Vek.getVal(promotion, 'modeList', '1')).map((mode) => modeChip(promotion, mode));
      return { period: begin && `${begin} 至 ${end || '长期'}`, modes: html`${modes}` };
    });
  },

  async doCheck() {
    const chosen = Array.from($('.vek-op.checked'), (chip) => ({
      p0742_id: chip.getAttribute('p0742_id'),
      promotions_id: chip.getAttribute('promotions_id'),
      mode_id: chip.getAttribute('val'),
    }));
    if (!chosen.length) return void VekApiUI.showToast('请选择促销活动');
    const question = { title: '', msg: '您确定要执行所选的促销活动吗?', cancelText: '取消', sureText: '确定' };
    if (await VekApiUI.confirmPop(question)) PopUp.answer(chosen);
  },

  /** Shares the photo show without promotions. */
  noshow: () => PopUp.answer([]),

  /** Cancels the share. */
  hide: () => PopUp.close(),
});
