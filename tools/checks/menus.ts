// Finds faults in the table of menus that show only when somebody sees the tile.
import { basename } from 'node:path';
import { filesBelow } from '../files';
import { type Finding, search, type Sources } from './_sources';

export default function menus(sources: Sources): Finding[] {
  const tables = /^app\/home\/html\/user\//;
  const pictures = filesBelow('app/css/home').map((file) => basename(file, '.png'));
  return [
    // An edition's table comes later: its menu would take the place of one that has the same code by mistake.
    ...search(sources, /\/html\/user\/menus\.ts$/, /^ {2}(\w+: )(\[|'\w+')/gm, ([row, code], file) => {
      const [twin] =
        [...sources].find(
          ([other, text]) =>
            tables.test(other) &&
            other !== file &&
            (text.includes(`\n  ${code}[`) || (text.includes(`\n  ${code}'`) && !text.includes(`\n${row}`))),
        ) ?? [];
      return twin && `${twin} has another menu with this code.`;
    }),
    ...search(
      sources,
      tables,
      /\b\w+\('([\w-]+)',\s*'icon-/g,
      ([, name]) =>
        !pictures.includes(name) && `there is no picture "${name}" in app/css/home. A tile without one has a glyph('icon-…').`,
    ),
  ];
}
