/** Event: a wallet has got more money. Pages that show the balance read it anew. */
export const toppedUp = 'onVipPursePaySuccess';
