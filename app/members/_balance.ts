import { VekApiUI } from 'core';

export const toppedUp = 'onVipPursePaySuccess';
const inDoubt = 'onVipPurseInDoubt';

/** A write whose answer was lost may have been made. Who saw the old balance would top up a second time. */
export const doubtBalance = (): void => VekApiUI.sendEvent(inDoubt);

/** For the pages that show a wallet's balance. */
export function onBalanceChange(reload: () => unknown): void {
  for (const event of [toppedUp, inDoubt]) VekApiUI.addEventCallback(event, () => void reload());
}
