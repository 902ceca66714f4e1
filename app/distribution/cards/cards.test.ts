/*
 * Plays the stored-value card pages through on a test phone with its own back office: binding,
 * choosing among members, paying, a lost answer and a plan's text. A step taps something, waits
 * for the window that this opens, answers its question, and then checks the toast, the request log
 * or the open windows. Members and cards are looked up in the back office's data by the properties
 * that a step needs. Within a test the order matters, because later steps build on what earlier
 * ones have bound or paid.
 */
import { choose, enter, expect, reply, tapBar, test } from '../../../tools/testing';
import { paymentCodes } from '../../cashier/fixture';
import { edition, rowsOf } from '../fixture';

const service = 'MiraBrelService.drp.precard';
const procedure = (name: string) => `Dorv_Payment.dll/Dorv_Payment/Q71_${name}`;

test('a user binds her account and then a card to a member, who has more by it', async ({ phone }) => {
  test.setTimeout(60_000);
  const { db } = phone.backoffice;
  // Members who have a card already are left out, because the test first expects a balance of 0
  // and no bound cards.
  const taken = new Set([...db.valueCards, ...db.ownCards].map(({ memberId }) => memberId));
  // The mobile number is needed for the first search and its question, the card number for the
  // second search.
  const member = db.members.find(({ id, storeId, mobile, cardNo }) => storeId === '101' && mobile && cardNo && !taken.has(id))!;
  const page = await phone.open('html/kqf/the_cards', { edition, title: '储值卡', params: { rightBtnText: '我的储值' } });

  await tapBar(phone);
  // The account has no member yet, so the bar button leads to a question instead of the balance,
  // and agreeing to it opens the search.
  const dialog = await phone.opened('html/UI/modal_dialog_input', () => reply(phone, '该账户没有绑定会员，是否绑定?'));
  await expect(dialog.locator('.ipt')).toHaveAttribute('placeholder', '会员姓名/手机号/VIP卡号');
  // After an empty text, and after a search without results, the dialog opens again.
  const wrong = await phone.opened('html/UI/modal_dialog_input', () => dialog.getByText('确定').click());
  await phone.expectToast('必填不能为空！');
  const again = await phone.opened('html/UI/modal_dialog_input', async () => {
    await wrong.locator('.ipt').fill('查无此人');
    await wrong.getByText('确定').click();
  });
  await phone.expectToast('没有找到会员！');
  await expect(again.locator('.ipt')).toHaveValue('查无此人');
  // The mobile number finds a single member, so the confirmation follows at once, without a menu
  // to choose from.
  await enter(phone, '绑定会员账号', member.mobile);
  await reply(phone, `确定将当前账号与会员${member.name}(${member.mobile})绑定吗?`);
  await phone.expectToast('绑定成功');

  // Leaves the balance window open. The caller goes back itself, or goes on from there.
  const lookAt = async () => {
    const own = await phone.opened('html/kqf/my_card', () => tapBar(phone));
    const shown = await own.locator('.record').innerText();
    return { own, shown };
  };
  // The pattern [^]* also matches line breaks, which innerText puts between the parts of the
  // record.
  expect((await lookAt()).shown).toMatch(/¥0[^]*绑定0张储值卡/);
  await phone.back();
  // The list page has to be on top again before the next tap.
  await expect.poll(() => phone.windows()).toEqual(['test']);

  await page.getByText('未绑定').click();
  // The card must have no member yet, or its row would not be under the tab of unbound cards.
  const card = db.valueCards.find(({ buyerId, memberId }) => buyerId === '3001' && !memberId)!;
  const row = rowsOf(page).filter({ hasText: card.id });
  const bound = `确定将储值卡号为${card.id}绑定到会员${member.name}吗?`;
  await row.getByText('点击绑定').click();
  await enter(phone, '绑定会员账号', member.cardNo);
  await reply(phone, bound);
  await phone.expectToast('绑定成功');
  // The list is refreshed after the binding, and the card no longer fits the tab that is still
  // chosen, so its row goes.
  await expect(row).toHaveCount(0);
  await page.getByText('已绑定').click();
  await expect(row).toContainText(`${member.name}(${member.cardNo})`);

  const { own, shown } = await lookAt();
  // The member had no cards before, so the balance of this one card is the whole sum.
  expect(shown).toMatch(new RegExp(`¥${card.balance}[^]*绑定1张储值卡`));
  const cards = await phone.opened('html/kqf/my_the_card', () => own.getByText('绑定1张储值卡').click());
  // The page cuts the name at 元, so a card named 1000元 is listed as 1000.
  await expect(cards.locator('.row-title')).toHaveText(card.name.replace('元', ''));
  await phone.back();
  // Going back closes only the list of cards. The balance window stays, and its bar button opens
  // the log.
  await expect.poll(() => phone.windows()).toEqual(['test', 'my_card']);
  const log = await phone.opened('html/kqf/the_card_detail', () => tapBar(phone));
  // An array with one pattern also demands that there is exactly one row.
  await expect(rowsOf(log)).toHaveText([new RegExp(`绑定储值卡[^]*\\+${card.balance}`)]);
});

test('of several members one is chosen, and a refusal is told', async ({ phone }) => {
  // Both members have the same name, so only the mobile number in the menu tells them apart.
  phone.answer(`${service}.QueryVipInfoListService`, () => [
    { VIP_ID: '70001', VIP_NAME: '王芳', VIP_MOBILE: '13800000001', CARD_ID: '1' },
    { VIP_ID: '70013', VIP_NAME: '王芳', VIP_MOBILE: '13800000002', CARD_ID: '2' },
  ]);
  phone.refuse(`${service}.BindVipICCardService`, '该储值卡已冻结');
  const page = await phone.open('html/kqf/the_cards', { edition, title: '储值卡' });
  await page.getByText('点击绑定').first().click();
  await enter(phone, '绑定会员账号', '王芳');
  // The menu's label is carried on as the member's name, so the confirmation shows the mobile
  // number too.
  const chosen = '王芳(手机号 13800000002)';
  await choose(phone, chosen);
  await reply(phone, `绑定到会员${chosen}吗?`);
  await phone.expectToast('该储值卡已冻结');
  // The id of the second record proves that the choice, and not the first result, was sent.
  expect(phone.requests(`${service}.BindVipICCardService`)).toMatchObject([{ vip_id: '70013' }]);
});

test('a card is paid by a scanned code or by a QR code, once, and a refused code pays nothing', async ({ phone }) => {
  test.setTimeout(60_000);
  const { db } = phone.backoffice;
  const params = { plan_id: '7701', headtitle: '新季焕新储值卡', date: '' };
  const plan = await phone.open('html/kqf/my_card_plan_detail', { edition, title: '购买储值卡', params });
  const purchase = { CARDBEG: '8800300001', ICCARD_NAME: '1000元', ICCARD_AMOUNT: 980, PAY_TYPE: 'WXPAY', DEPARTMENT_ID: '101' };
  const answers = () => plan.evaluate(() => (window as any).paid as object[]);
  // Opens the pay window for the purchase. The argument replaces single fields, such as the card
  // number.
  const pay = (more = {}) =>
    phone.opened('html/kqf/card_pay_code', () =>
      plan.evaluate(
        (record) => {
          // The array outlives a single call, so the number of answers grows from 1 to 3 in the
          // course of the test.
          const paid = ((window as any).paid ??= []);
          // The promise is not awaited, because it settles only after the pay window has answered,
          // and the test has to work in that window first.
          void core.registry.doCZKPay(record, (answer: object) => paid.push(answer));
        },
        { ...purchase, ...more },
      ),
    );

  let page = await pay();
  await phone.showCode(paymentCodes.refused);
  await reply(phone, '余额不足');
  // A refused code must not reach the callback. The window stays open for another try.
  expect(await answers()).toEqual([]);
  await page.getByText('重新扫码').click();
  await phone.showCode(paymentCodes.good);
  await expect.poll(answers).toHaveLength(1);
  const { id } = db.payments.find(({ state }) => state === 'paid')!;
  expect(await answers()).toEqual([{ bill_id: id, transaction_id: `4200${id}` }]);
  // Scanning the customer's code must not have requested a QR code as well.
  expect(phone.requests(procedure('IccardPayCode'))).toEqual([]);

  await expect.poll(() => phone.windows()).toEqual(['test']);
  // The same card a second time: the good code now meets a card that is already paid, and no
  // second answer may arrive.
  page = await pay();
  await phone.showCode(paymentCodes.good);
  await reply(phone, '已经付款');
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);

  page = await pay({ CARDBEG: '8800300002' });
  await page.getByText('二维码收款').click();
  await expect(page.getByAltText('收款二维码')).toBeVisible();
  const customer = await phone.top.context().newPage();
  await customer.goto(new URL('/shop/pay/card', phone.top.url()).href);
  await customer.getByText('确认支付').click();
  await expect(customer.getByText('已支付 ¥980')).toBeVisible();
  await customer.close();
  await expect.poll(answers).toHaveLength(2);
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // The list must match in length too, so the QR code was requested once. The amount 980 goes out
  // as text.
  expect(phone.requests(procedure('IccardPayCode'))).toMatchObject([
    { amount_in: '980', iccard_id: '8800300002', depot_id: '101' },
  ]);

  // The customer has opened the QR code, but then shows her own code. The QR code can't be paid any more after that.
  page = await pay({ CARDBEG: '8800300003' });
  await page.getByText('二维码收款').click();
  await expect(page.getByAltText('收款二维码')).toBeVisible();
  // The sale that the QR code has just opened is the last one. Its id is needed for the late visit
  // below.
  const { id: opened } = db.cardSales.at(-1)!;
  // The customer shows her code while the page is still asking whether the QR code was paid.
  const release = phone.hold(procedure('App_Check_IccardPay'));
  await page.getByText('扫码收款').click();
  await phone.showCode(paymentCodes.good);
  // The held check is answered only after the code has been shown, so both ways of paying overlap.
  release();
  // Two answers came from the earlier cards, so a third means that this card was reported once.
  await expect.poll(answers).toHaveLength(3);
  const late = await phone.top.context().newPage();
  await late.goto(new URL(`/shop/pay/card/${opened}`, phone.top.url()).href);
  await expect(late.getByText('付款链接已失效')).toBeVisible();
  await late.close();
});

test('a binding whose answer is lost shows in the list', async ({ phone }) => {
  const { db } = phone.backoffice;
  const card = db.valueCards.find(({ buyerId, memberId }) => buyerId === '3001' && !memberId)!;
  const member = db.members.find(({ storeId, mobile, cardNo }) => storeId === '101' && mobile && cardNo)!;
  // The back office carries out the binding and only its answer gets lost, so the list can show
  // the member afterwards.
  phone.lose(`${service}.BindVipICCardService`, 'answer');
  const page = await phone.open('html/kqf/the_cards', { edition, title: '储值卡' });
  const row = rowsOf(page).filter({ hasText: card.id });
  await row.getByText('点击绑定').click();
  await enter(phone, '绑定会员账号', member.cardNo);
  await reply(phone, `绑定到会员${member.name}吗?`);
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(row).toContainText(`${member.name}(${member.cardNo})`);
});

test('a plan shows its whole text, also where it has pictures', async ({ phone }) => {
  const list = await phone.open('html/kqf/the_card_plan', { edition, title: '储值卡方案' });
  const plan = await phone.opened('html/kqf/my_card_plan_detail', () => list.getByText('新季焕新储值卡').click());
  // Pictures and list items are counted, so a text that is cut off or stripped of its markup fails
  // here.
  await expect(plan.locator('.rich img')).toHaveCount(1);
  await expect(plan.locator('.rich li')).toHaveCount(3);
  await expect(rowsOf(plan)).toHaveCount(4);
});
