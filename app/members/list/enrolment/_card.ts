import { definePage, VekApiUI, type ServerRecord } from 'core';
import { form, rowsOf, text } from 'kit';
import { askArchives, asDepartment, asDepot } from './_store';

let types: ServerRecord[] = [];

/** The card that a new member gets: its type, and a number that only the server gives out. */
export const card = definePage({
  /** Asks for the card's type or its number, whichever is missing. */
  async prepareCard(): Promise<void> {
    if (!form.value('viptype_id')) await card.getTypes();
    else if (!form.value('card_id')) await card.getCardId();
  },

  async getTypes() {
    types = rowsOf(await askArchives('QueryVipTypeByDepotIdService', { ...asDepot(), type: '0' })).filter((type) =>
      text(type, 'VIPTYPE_ID'),
    );
    const [first] = types;
    if (!first) return void VekApiUI.showToast('获取VIP卡类型失败', 1000);
    form.fill('viptype_id', text(first, 'VIPTYPE_ID'), text(first, 'VIPTYPE_NAME') || text(first, 'VIPTYPE_ID'));
    await card.onType(first);
  },

  async chooseType(): Promise<void> {
    if (!types.length) return card.getTypes();
    const former = form.value('viptype_id');
    const type = await form.choose('viptype_id', '卡类型', types, ['VIPTYPE_ID', 'VIPTYPE_NAME']);
    if (!type || form.value('viptype_id') === former) return;
    VekApiUI.loader.show();
    await card.onType(type);
  },

  async onType(type: ServerRecord) {
    form.field('viptype_virtual').val(text(type, 'VIPTYPE_VIRTUAL'));
    await card.getCardId();
  },

  async renewCardId() {
    VekApiUI.loader.show();
    await card.getCardId();
  },

  async getCardId() {
    const { success, data } = await askArchives('GetVipCardId', asDepartment());
    const card_id = success && text(data, 'card_id');
    if (card_id) form.fill('card_id', card_id);
    else void VekApiUI.showToast(success ? '获取Vip卡编号失败' : '获取VIP卡号失败');
  },
});
