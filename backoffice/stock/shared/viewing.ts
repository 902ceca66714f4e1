import type { Ask } from '../../server/service';

/** Finds the lines of a bill of one kind by the call's `p0670_id`, spelt as the phone shows them; undefined when it is none of that kind. */
type FindLines = (ask: Ask) => object[] | undefined;

const kinds: FindLines[] = [];

/** Lets the phone's bill viewer show the lines of a kind of bills. */
export const showLines = (find: FindLines): void => void kinds.push(find);

export function linesToShow(ask: Ask): object[] | undefined {
  for (const find of kinds) {
    const lines = find(ask);
    if (lines) return lines;
  }
  return undefined;
}
