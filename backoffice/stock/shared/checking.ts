import type { Ask } from '../../server/service';

interface StockCheck {
  /** Whether the call's `p0670_id` names a bill of this kind. */
  concerns: (ask: Ask) => unknown;
  /** Refuses while the stock stands in the way of the bill. */
  check: (ask: Ask) => void;
}

const kinds: StockCheck[] = [];

/** Lets the phone have the stock checked before a bill of a kind goes out. */
export const checkStock = (kind: StockCheck): void => void kinds.push(kind);

export const checkOf = (ask: Ask): StockCheck | undefined => kinds.find(({ concerns }) => concerns(ask));
