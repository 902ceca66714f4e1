const ranges = (names: string) => names.replace(/\S+/g, '$&_beg? $&_end?');

/** The keys that the filter panel of the member tab adds to the request for a list. */
const tabFilter = `age? vip_type_ids? isNotBuy? have_coupon? sex? vip_state? binding_wechart?
  ${ranges('age birthday lastconsume score sellsum activation_date vip_lose_date buy_sums')}`;

/** The keys of the member tab's list. A message to all members of the list sends the same keys. */
export const tabQuery = `pageindex pagesize paramName vip_extend_id order_by order_type depot_id query_type query_type_sub
  timetype menu_type ${tabFilter}`;

/** The keys that the member filter adds in the store lists and the care tasks. */
export const memberFilter = `isWechatVip? selfExtend? ifExtend? ifDiscount? card_type_id? active_if_buy?
  ${ranges('active birth score retail_sums wh')}`;

/** The keys that the member filter adds in the member centre of one edition. */
export const centreFilter = `bindWechart? vipTypeIds? haveCoupon?
  ${ranges('lastconsume birthdayDate sellsum lastYearSum newYearSum scoreRange')}`;
