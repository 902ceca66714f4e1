/*
 * Draws a row with a code box for each coupon, checks the codes one by one, and answers the codes
 * of the confirmed coupons. A map from coupon to its row, box and state carries everything:
 * dropping a coupon takes it out, verifying marks it, and confirming compares the marked ones with
 * those left.
 */
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { type CodeBox, createCodeBox, draw, PopUp, rowsOf, text } from 'kit';
import { ofBill, readByCode } from '../../_sale';
import { sendCouponCode } from '../../checkout/_codeDialog';
import { worthOf } from '../../checkout/_worth';

const { couponList, msg } = device.page.params;
const codeOf = (coupon: ServerRecord) => text(coupon, 'coupon_code');

const verifyButton = html`<button type="button" class="btn primary small" tap="verify">验证</button>`;

/** The coupons that the customer still wants to use. */
const wanted = new Map<ServerRecord, { row: JQuery; box: CodeBox; isVerified?: boolean }>();

/** Has the member confirm coupons with the codes that she gets by SMS, and answers those that she has confirmed. */
definePage({
  ready() {
    PopUp.open();
    $('.hint').text(msg || '请输入会员手机收到的验证码');
    const coupons = rowsOf(couponList);
    const fields = (coupon: ServerRecord) => ({
      name: text(coupon, 'coupon_name', 'coupon_code'),
      worth: worthOf(coupon),
      // For a coupon whose code was typed in, nothing else is known.
      isUnknown: !worthOf(coupon),
    });
    const rows = draw('.sheet-body', 'coupon', coupons, fields).children();
    for (const [at, coupon] of coupons.entries()) {
      const line = rows.eq(at).find('.form-row');
      const box = createCodeBox(line, {
        send: () => sendCouponCode(codeOf(coupon)),
        label: (left) => (left ? `${left}秒` : '发送验证码'),
      });
      // The id is removed because the same input appears once per coupon, and an id must be unique
      // in a document.
      line.append(verifyButton).find('input').removeAttr('id');
      wanted.set(coupon, { row: rows.eq(at), box });
    }
  },

  close: PopUp.close,

  drop(coupon: ServerRecord) {
    // The row goes first, because the map entry that leads to it is deleted next.
    wanted.get(coupon)?.row.remove();
    wanted.delete(coupon);
  },

  async verify(coupon: ServerRecord) {
    // The entry exists as long as the row does, since drop removes both together.
    const state = wanted.get(coupon)!;
    const verify_code = state.box.read();
    if (!verify_code) return void VekApiUI.showToast('请输入验证码');
    if (!(await readByCode('B6WG', { ...ofBill(), coupon_code: codeOf(coupon), verify_code, atype: 1 }, '验证失败'))) return;
    void VekApiUI.showToast('验证成功', 1000);
    // Set only after the server accepted the code; confirm relies on it. The input is then locked
    // and its buttons are hidden, so the coupon can't be verified twice.
    state.isVerified = true;
    state.row.find('.tag').removeClass('dn');
    state.row.find('input').prop('readOnly', true).siblings('button').addClass('dn');
  },

  async confirm() {
    const verified = [...wanted].flatMap(([coupon, { isVerified }]) => (isVerified ? codeOf(coupon) : []));
    // With three coupons, one dropped and two verified, 2 equals 2 and the page closes without a
    // question. With just one verified the clerk is asked first, and if she agrees only that one
    // is answered.
    if (verified.length === wanted.size || (await VekApiUI.confirm('当前有尚未验证的劵,是否要关闭本窗口?')))
      PopUp.answer(verified);
  },
});
