import type { Ask } from '../../server/service';

/** Returns the lines of the bill that `p0670_id` names, as the phone shows them; undefined if it's a bill of another kind. */
type FindLines = (ask: Ask) => object[] | undefined;

const kinds: FindLines[] = [];

/** Adds a kind of bill whose lines the phone's bill viewer can show. */
export const showLines = (find: FindLines): void => void kinds.push(find);

export function linesToShow(ask: Ask): object[] | undefined {
  for (const find of kinds) {
    const lines = find(ask);
    if (lines) return lines;
  }
  return undefined;
}
