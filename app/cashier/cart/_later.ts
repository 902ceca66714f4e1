// What the cart does not do yet. Each step lets the sale pass; whoever builds it fills it in here. A step that answers
// false ends the way to the checkout, after it has said why.

/** Where in the mall the goods were bought that are added now. */
export const floorId = (): string => '';

/** Where the goods of each line were bought; the reason and the shift of a presale; the store that sells the bill. */
export const completeBill = async (): Promise<boolean> => true;

/** Lines that have to name an activity of the mall. */
export const bindActivities = async (): Promise<boolean> => true;

/** The footer's buttons that park the bill for the store's counter, and take one back from there. */
export const hiddenButtons = ['fnKeepRetail', 'fnGetRetail'];
