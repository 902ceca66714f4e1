import type { Part } from '../_payTypes';

// What the settlement does not do yet. Whoever builds it fills it in here, and runs `refresh` when the bill has changed.

/** Pay types that take from what a member has, each with the page that asks how much: SCORE his points, VIPPURSE his wallet. */
export const fromMember: Record<string, (part: Part) => unknown> = {};

/** Who shares the sale. Shown only where it is credited by the bill, not by the line. */
export const showClerks = async (_isShown: boolean): Promise<void> => {};

/** The clerk chooser's answer. */
export const onClerksChosen = (_answer: { clerks: string[] }): void => {};
