const ranges = (names: string) => names.replace(/\S+/g, '$&_beg? $&_end?');

/** What the filter panel of the member tab adds to a list's request. */
const tabFilter = `age? vip_type_ids? isNotBuy? have_coupon? sex? vip_state? binding_wechart?
  ${ranges('age birthday lastconsume score sellsum activation_date vip_lose_date buy_sums')}`;

/** The member tab's list. A message to all of its members carries the same. */
export const tabQuery = `pageindex pagesize paramName vip_extend_id order_by order_type depot_id query_type query_type_sub
  timetype menu_type ${tabFilter}`;

/** What the member filter of the store lists and the care tasks adds. */
export const memberFilter = `isWechatVip? selfExtend? ifExtend? ifDiscount? card_type_id? active_if_buy?
  ${ranges('active birth score retail_sums wh')}`;

/** The same in the member centre of one edition. */
export const centreFilter = `bindWechart? vipTypeIds? haveCoupon?
  ${ranges('lastconsume birthdayDate sellsum lastYearSum newYearSum scoreRange')}`;
