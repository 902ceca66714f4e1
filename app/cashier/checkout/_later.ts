import { type ServerRecord, VekApiUI } from 'core';

// What the checkout does not do yet. Whoever builds a step fills it in here. True goes on, and false
// ends the way to the payment, after the step has said why.

/** Shows the coupons, the stored-value cards, and what else a sale's bill carries: remark, shift, deal channel, reason, seller. */
export const showSections = async (): Promise<void> => {};

/** Coupons on the bill belonged to the former member. */
export const afterMemberChange = async (): Promise<void> => {};

/** Shift, deal channel and reason, where the store asks for them. */
export const completeBill = async (): Promise<boolean> => true;

/** Puts the coupons that were chosen on the bill. */
export const saveCoupons = async (): Promise<boolean> => true;

/** Lines of a presale that have to name an activity of the mall. */
export const bindActivities = async (_lines: ServerRecord[]): Promise<boolean> => true;

/** Coupons that the server has refused. Once they are gone the bill is calculated anew, with the next try. */
export const removeCoupons = async (_coupons: ServerRecord[]): Promise<boolean> => true;

/** Goods that come free with the sale. */
export const addGifts = async (_allowance: ServerRecord): Promise<boolean> => true;

/** Where goods of other stores are sent to, or come back from. */
export const askForDelivery = async (_stock: ServerRecord): Promise<boolean> => true;

/** The code that the supervisor gets for a return. A store that demands it gives no money back without it. */
export async function confirmReturn(): Promise<boolean> {
  void VekApiUI.alertPop('本店的退换货需要主管验证码，暂时不能在手机上办理');
  return false;
}

/** The code that a member gets for a birthday offer. False goes on without the offer, and undefined ends the way. */
export const confirmOffer = async (_policy: ServerRecord): Promise<boolean | undefined> => false;
