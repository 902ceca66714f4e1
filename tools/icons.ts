import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { copyFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { Readable } from 'node:stream';
import { pathToFileURL } from 'node:url';

const table = 'app/icons/icons.ts';
const built = 'app/icons/built';
const sheet = `${built}/icons.css`;
const require = createRequire(import.meta.url);

/** Reads the drawing of an icon. "house-fill" is in the folder of filled icons, "house" among the regular ones. */
function drawing(name: string): string {
  const cut = /-(fill|bold)$/.exec(name)?.[1] ?? 'regular';
  const file = `node_modules/@phosphor-icons/core/assets/${cut}/${name}.svg`;
  if (!existsSync(file)) throw new Error(`${table} names "${name}", which the icon set doesn't have.`);
  return readFileSync(file, 'utf8');
}

async function font(names: string[], codeOf: (name: string) => number): Promise<Buffer> {
  const { SVGIcons2SVGFontStream } = await import('svgicons2svgfont');
  const stream = new SVGIcons2SVGFontStream({ fontName: 'icons', fontHeight: 1024, descent: 0, normalize: true, round: 10 });
  let svg = '';
  stream.on('data', (piece: Buffer) => (svg += piece));
  const end = once(stream, 'end');
  for (const name of names) {
    const glyph = Object.assign(Readable.from([drawing(name)]), {
      metadata: { name, unicode: [String.fromCodePoint(codeOf(name))] },
    });
    stream.write(glyph);
  }
  stream.end();
  await end;
  // The time stamp is fixed, so that the same table always gives the same font.
  const plain: { buffer: Uint8Array } = require('svg2ttf')(svg, { ts: 0 });
  return Buffer.from(await require('wawoff2').compress(Buffer.from(plain.buffer)));
}

/**
 * Writes the icon font into the package's folder of styles. The font's own style sheet, which `app/css/main.css`
 * imports, is written beside the table. If the table hasn't changed, the font is only copied.
 */
export async function buildIcons(outDir: string): Promise<void> {
  const key = createHash('sha1').update(readFileSync(table)).update(readFileSync('tools/icons.ts')).digest('hex');
  const head = `/* ${key} */\n`;
  if (!existsSync(sheet) || !readFileSync(sheet, 'utf8').startsWith(head)) {
    // The address changes with the table, because a running watcher keeps the old module in memory.
    const { icons } = (await import(`${pathToFileURL(table).href}?${key}`)) as { icons: Record<string, string> };
    const names = [...new Set(Object.values(icons))].sort();
    const codeOf = (name: string) => 0xe000 + names.indexOf(name);

    const spoken: string[] = [];
    const rules: string[] = [];
    for (const [className, name] of Object.entries(icons)) {
      const content = `"\\${codeOf(name).toString(16)}"`;
      rules.push(`.${className}::before{content:${content}}`);
      if (!/^icon-[0-9a-f]{4}$/.test(className)) spoken.push(`--${className}:${content}`);
    }
    mkdirSync(built, { recursive: true });
    writeFileSync(`${built}/icons.woff2`, await font(names, codeOf));
    writeFileSync(
      sheet,
      `${head}@font-face{font-family:icons;font-display:block;src:url(icons.woff2) format("woff2")}
:root{${spoken.join(';')}}
${rules.join('\n')}
`,
    );
  }
  mkdirSync(outDir, { recursive: true });
  copyFileSync(`${built}/icons.woff2`, `${outDir}/icons.woff2`);
}
