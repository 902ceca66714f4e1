import type { Part } from '../_payTypes';

// What the settlement does not do yet. Whoever builds it fills it in here, and runs `refresh` when the bill has changed.

/** Pay types that take from what a member has, each with the page that asks how much: SCORE his points, VIPPURSE his wallet. */
export const fromMember: Record<string, (part: Part) => unknown> = {};

/** Who shares the sale, where it isn't credited by the line. */
export const showClerks = async (): Promise<void> => {};
