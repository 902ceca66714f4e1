// What the cart does not do yet. Each step lets the sale pass; whoever builds it fills it in here. A step that answers
// false ends the way to the checkout, after it has said why.

/** Finds out which store the cart works for, where a distributor may sell for several. */
export const chooseStore = async (): Promise<void> => {};

/**
 * Shows what else is chosen for the bill and its lines: floor, activity of the mall, the store that sells, and the shift
 * and the reason of a presale. Runs after each load, and after a presale's price has changed.
 */
export const showBillChoices = async (): Promise<void> => {};

/** Where in the mall the goods were bought that are added now. One edition takes no goods before that is chosen. */
export const floorId = (): string => '';
export const isFloorChosen = (): boolean => true;

/** Where the goods of each line were bought; the reason and the shift of a presale; the store that sells the bill. */
export const completeBill = async (): Promise<boolean> => true;

/** Lines that have to name an activity of the mall. */
export const bindActivities = async (): Promise<boolean> => true;

/** The footer's buttons that park the bill for the store's counter, and take one back from there. They show once they are here. */
export const laterActions: { fnKeepRetail?: () => unknown; fnGetRetail?: () => unknown } = {};
