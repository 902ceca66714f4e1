// Reads the names in an object that stands in a script.

/** Replaces texts by blanks, because commas and brackets in them would count as code. */
export const withoutTexts = (code: string) => code.replace(/'(?:[^'\\\n]|\\.)*'/g, (text) => ' '.repeat(text.length));

/** The names of all members of the object around a place in the code, with their positions. */
export function membersAround(code: string, place: number): [name: string, index: number][] {
  let start = place;
  for (let open = 1; open && start > 0;) open += { '{': -1, '}': 1 }[code[--start]] ?? 0;
  const members: [string, number][] = [];
  let depth = 0;
  for (const { 0: found, index } of code.slice(start).matchAll(/[{([\])}]|(?<=[{,]\s*)\w+(?=\s*[,:}])/g)) {
    if ('{(['.includes(found)) depth++;
    else if ('})]'.includes(found)) depth--;
    else if (depth === 1) members.push([found, start + index]);
    if (!depth) break;
  }
  return members;
}
