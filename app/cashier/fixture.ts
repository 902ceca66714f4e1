import type { Frame, Locator } from '@playwright/test';
import { addLine } from '../../backoffice/cashier/bills/lines';
import { currentBill } from '../../backoffice/cashier/bills/open';
import type { Bill } from '../../backoffice/cashier/tables/selling';
import { typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const checkout = 'miraBillsCheckoutService';
export const payments = 'Dorv_Payment.dll/Dorv_Payment/Q71_Input_';
export const sellersOf = 'mira-service-bills/api/bills/checkout/paytype/depotgroup/query/depotsell/101';

/** Payment codes that customers show. The last digits decide whether the payment succeeds. */
export const paymentCodes = { good: '134567890123456789', refused: '134567890123450001', slow: '134567890123450002' };

/** Goods of which the clerk's store has enough. */
export const goods = ({ backoffice: { db } }: TestPhone) =>
  db.stock
    .filter(({ storeId, free }) => storeId === '101' && free > 4)
    .map(({ skuId }) => db.skus.find(({ id }) => id === skuId)!);

/** Members with a card, none of whom has a birthday today. */
export const members = ({ backoffice: { db } }: TestPhone) =>
  db.members.filter(
    ({ cardNo, storeId, birthday }) => cardNo && storeId === '101' && birthday.slice(5) !== db.bills[0]!.soldAt.slice(5, 10),
  );

/** The store's open bill, with `count` more lines on it. */
export function openBill(phone: TestPhone, count = 0, mode = 0): Bill {
  const bill = currentBill(phone.backoffice.db, '101', mode);
  for (const { id } of goods(phone).slice(0, count)) addLine(phone.backoffice.db, bill, { skuId: id, quantity: 1 });
  return bill;
}

export interface Wish {
  edition?: string;
  isPresale?: boolean;
  /** The goods to add to an empty bill. */
  code?: string;
  member?: string;
  /** Name of the pay type; the store's main one otherwise. */
  way?: string;
  /** The payment codes that the customer shows, one after the other. The last one is shown again and again. */
  codes?: string[];
}

/** A clerk who does what each screen offers, again and again, until one says that the sale is made. */
export class PatientClerk {
  /** The window that the clerk looks at. */
  window = 'test';

  constructor(
    private readonly phone: TestPhone,
    private readonly wish: Wish,
  ) {}

  async sell(): Promise<void> {
    const { edition, isPresale } = this.wish;
    const params = isPresale ? { footer_name: 'presale_shop_cart_footer', makeup: '2' } : { footer_name: 'shop_cart_footer' };
    await this.phone.open(`html/${isPresale ? 'presale' : 'shop'}/shop_cart_frame`, { title: '收银', edition, params });
    await this.goOn();
  }

  /** Goes on until the sale is made, from the cart or any later screen. */
  async goOn(): Promise<void> {
    // A screen may close while the clerk looks at it.
    while (!(await this.act().catch(() => false))) await this.phone.top.waitForTimeout(320);
  }

  private frame = (name: string): Frame | undefined =>
    this.phone.top
      .frames()
      .filter((one) => one.url().includes(`/${name}.html`))
      .at(-1);

  private async tap(place: Locator): Promise<boolean> {
    if (!(await place.first().isVisible())) return false;
    await place.first().click({ timeout: 1000 });
    return true;
  }

  /** True when the sale is made. */
  private async act(): Promise<boolean> {
    this.window = (await this.phone.windows()).at(-1)!;
    const popUp = this.frame('transparent_pop') ?? this.frame('modal_dialog_input');
    if (popUp) {
      if (!(await this.tap(popUp.getByRole('button', { name: /确定|重试|退款|继续/ })))) await this.tap(popUp.getByText('取消'));
      return false;
    }
    const [name, step] = (
      {
        test: ['shop_cart_frame', this.fillCart],
        shop_cart: ['shop_cart_frame', this.fillCart],
        account_cards: ['shop_account_cards', this.checkOut],
        account: ['shop_account', this.settle],
        paycode: ['shop_paycode', this.collect],
      } as const
    )[this.window as 'test'];
    const page = this.frame(name)!;
    if (await page.getByRole('status').isVisible()) return false;
    if (await page.getByText(/(收|退)款成功/).isVisible()) return true;
    if (!(await this.tap(page.getByRole('button', { name: '重试' })))) await step.call(this, page);
    return false;
  }

  private async fillCart(page: Frame) {
    if (await page.locator('.line').count()) await this.tap(this.frame('base')!.getByRole('button', { name: '结账' }));
    if (!(await page.getByText('暂无数据').isVisible())) return;
    await typeIn(page.locator('#searchKey'), this.wish.code!);
  }

  private async checkOut(page: Frame) {
    const box = page.locator('#vipCardNo');
    if (this.wish.member && !(await box.inputValue())) await box.fill(this.wish.member, { timeout: 1000 });
    await this.tap(page.locator('[tap="onNext"]'));
  }

  private async settle(page: Frame) {
    const { way } = this.wish;
    if (!(await page.locator('.pay-types').isVisible())) return;
    if (!way || !(await this.tap(page.locator('.vek-op:not(.checked)', { hasText: way }))))
      await this.tap(page.locator('[tap="createOrder"]'));
  }

  private async collect(page: Frame) {
    const { codes = [paymentCodes.good] } = this.wish;
    if (await this.tap(page.getByRole('button', { name: /扫付款码|重新扫码/ })))
      await this.phone.showCode(codes.length > 1 ? codes.shift()! : codes[0]!);
  }
}
