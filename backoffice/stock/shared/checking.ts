import type { Ask } from '../../server/service';

interface StockCheck {
  /** Whether the call's `p0670_id` names a bill of this kind. */
  concerns: (ask: Ask) => unknown;
  /** Refuses the call if the stock isn't sufficient for the bill. */
  check: (ask: Ask) => void;
}

const kinds: StockCheck[] = [];

/** Adds a kind of bill whose stock the phone can have checked before the bill is submitted. */
export const checkStock = (kind: StockCheck): void => void kinds.push(kind);

export const checkOf = (ask: Ask): StockCheck | undefined => kinds.find(({ concerns }) => concerns(ask));
