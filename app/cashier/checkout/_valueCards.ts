import { definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, latest, money, rowsOf, text } from 'kit';
import { passes } from '../_checks';
import { mode } from '../_mode';
import { answerOf } from '../_questions';
import { callByCode, callCheckout, ofBill } from '../_sale';
import { save } from '../_saving';
import { coveredSoon, entry } from './_entry';
import { cardCheck } from './_settings';

export const cardEntry = entry('#czkNo', (number) => valueCards.searchCZK(number));

const askLatest = latest((query: object) => callCheckout('PageQueryICCardByBillIdService', query));
/** The numbers of the cards on the bill. */
let listed: string[] = [];

async function askPassword(): Promise<string | undefined> {
  let password: string | undefined;
  await VekApiUI.showInputDialog(
    { textTitle: '请输入储值卡密码', inputType: 'password', isClose: '0', focus: true },
    (answer) => {
      if (answer.index !== 1 || !passes(answer.value ? '' : '请输入密码')) return;
      password ??= answer.value;
      device.windows.closeFrame(answer.frameName);
    },
  );
  return password;
}

function askCode(iccard_id: string): Promise<string | undefined> {
  const name = `shop_czk_validation_${iccard_id}`;
  return VekApiUI.ask({
    url: `${mode.folder}/get_czk_sms_cod`,
    name,
    eventName: answerOf(name),
    params: { ...ofBill(), iccard_id },
  });
}

/** The customer's stored-value cards. The server works out what each one pays. */
export const valueCards = definePage({
  enterCard: cardEntry.enter,

  /** Puts the card with this number on the bill. False when that fails. */
  async searchCZK(number: string): Promise<boolean> {
    // The number stays in the box when its card is on the bill. Without this check the clerk would be asked for the password
    // again after each touch of the box.
    if (listed.includes(number)) return true;
    const card = await valueCards.isValidateCZK(number);
    if (!card) return false;
    const field = (name: string) => Vek.getVal(card, name, '1');
    const fields = {
      ...ofBill(),
      bill_iccard_id: field('ICCARD_ID'),
      iccard_amount: field('ICCARD_AMOUNT'),
      bill_iccard_rate: field('ICCARD_RATE'),
      validateCode: card.validateCode,
    };
    const { success } = await coveredSoon(save('CheckOutSaveICCardService', fields, '储值卡添加失败'));
    if (success) await valueCards.getBillCZKList();
    return success;
  },

  /** The card's record with the password or code from its holder. Undefined if the card isn't found, or the clerk gives up. */
  async isValidateCZK(SEARCHTMP: string): Promise<ServerRecord | undefined> {
    const search = callByCode('BBQ1', { ...ofBill(), SEARCHSTR: null, start: 0, end: 10000, SEARCHTMP });
    const [{ status, msg, data }, check] = await coveredSoon(Promise.all([search, cardCheck()]));
    const found = Number(status) > 0 ? rowsOf(data) : undefined;
    if (found?.length !== 1) return void VekApiUI.showToast((!found && msg) || '当前储值卡号不存在');
    if (check === undefined) return undefined;
    const [card] = found;
    if (check !== '0' && check !== '1') return card;
    const validateCode = await (check === '0' ? askPassword() : askCode(text(card, 'ICCARD_ID')));
    return validateCode ? { ...card, validateCode } : undefined;
  },

  /** `named` are the cards that the bill's header names. */
  async getBillCZKList(named?: string) {
    const query = { ...ofBill(), searchtmp: named, HasBindICCard: named, pageIndex: 1, pageSize: 1000 };
    const result = await askLatest(query);
    if (!result) return;
    if (result.success) valueCards.addCzkHtml(rowsOf(result.data));
    else draw('.value-cards .list', 'cards-failed');
  },

  reloadCards: (): Promise<void> => valueCards.getBillCZKList(),

  addCzkHtml(cards: ServerRecord[]) {
    listed = cards.map((card) => text(card, 'ICCARD_ID'));
    draw('.value-cards .list', 'card', cards, (card) => ({ amount: money(text(card, 'ICCARD_AMOUNT')) }));
  },

  async onCzCardDelete(card: ServerRecord) {
    VekApiUI.loader.show();
    const fields = { ...ofBill(), bill_iccard_id: text(card, 'ICCARD_ID', 'bill_iccard_id') };
    if ((await save('CheckOutDeleteICCardService', fields, '移除储值卡失败')).success) await valueCards.getBillCZKList();
  },
});
