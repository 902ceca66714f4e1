/** A wallet has more in it. Pages that show its balance read it anew. */
export const toppedUp = 'onVipPursePaySuccess';
