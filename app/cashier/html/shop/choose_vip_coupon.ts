/*
 * Lists the member's coupons for a bill and answers the codes of those she ticks. Two sets of
 * codes hold the state, one for chosen coupons and one for unfolded remarks. A tap changes a set
 * and redraws the row from it.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, text } from 'kit';
import { isPresale } from '../../_mode';
import { ofBill } from '../../_sale';
import { worthOf } from '../../checkout/_worth';

const codeOf = (coupon: ServerRecord) => text(coupon, 'COUPON_CODE');
/**
 * Takes one code or an array of them: 'A' and ['A'] both give a single entry, and no value gives
 * none. Strings are needed because codeOf compares as text.
 */
const chosen = new Set([device.page.params.coupon_codes ?? []].flat().map(String));
const unfolded = new Set<string>();
let coupons: List<ServerRecord>;

function fields(coupon: ServerRecord) {
  const isChosen = chosen.has(codeOf(coupon));
  // Dates are shown with dots, so 2024-01-31 reads 2024.01.31.
  const [begin, end] = ['COUPON_BEGINDATE', 'COUPON_ENDDATE'].map((name) => text(coupon, name).replaceAll('-', '.'));
  return {
    worth: worthOf(coupon),
    validity: `${begin}${isPresale ? ' - ' : '~'}${end}`,
    ticked: isChosen ? 'checked' : '',
    label: isPresale ? '' : isChosen ? '已选择' : '选择',
    hasRemark: !isPresale && !!text(coupon, 'COUPON_REMARK'),
    unfolded: unfolded.has(codeOf(coupon)) ? 'dw' : '',
  };
}

function toggleIn(codes: Set<string>, coupon: ServerRecord): void {
  // The set must change before the update, since fields reads it to redraw the row.
  if (!codes.delete(codeOf(coupon))) codes.add(codeOf(coupon));
  coupons.update(coupon);
}

/** Asks which of her coupons the bill's member wants to use. */
definePage({
  ready() {
    VekApiUI.initLayout();
    coupons = list({
      service: 'BA1Q',
      query: { ...ofBill(), coupon_codes: '', start: 0, end: 1000 },
      fields,
      empty: '暂无数据，点击重新获取',
      // Makes the empty notice tappable, so that its text's offer to fetch again leads to reload.
      loaded: () => void $('.nodata').attr('tap', 'reload'),
    });
  },

  reload: () => coupons.reload(),
  toggle: (coupon: ServerRecord) => toggleIn(chosen, coupon),
  toggleRemark: (coupon: ServerRecord) => toggleIn(unfolded, coupon),

  onChooseVipCoupon() {
    // Only codes in the loaded list are answered, in list order; with nothing ticked, the answer
    // is an empty array.
    VekApiUI.answer(
      coupons
        .records()
        .map(codeOf)
        .filter((code) => chosen.has(code)),
    );
    device.windows.close();
  },
});
