// Lists the page addresses that code opens and no page answers, with the places that open them.
import { readFileSync } from 'node:fs';
import { addressOf, filesBelow } from './files';

const sources = filesBelow('app');
const pages = new Set(sources.filter((file) => file.endsWith('.html')).map(addressOf));
const missing = new Map<string, string[]>();
for (const file of sources) {
  if (!/\.(ts|html)$/.test(file) || file.endsWith('.test.ts')) continue;
  readFileSync(`app/${file}`, 'utf8')
    .split('\n')
    .forEach((line, index) => {
      for (const [, address] of line.matchAll(
        /['"`](?:widget:\/\/|fs:\/\/widget\/)?((?:html|error)\/[\w/-]+)(?:\.html)?['"`]/g,
      )) {
        // Captured addresses have no extension. A source that isn't an HTML page also answers, as
        // long as its own address is the captured one followed by a dot.
        if (pages.has(`${address}.html`) || sources.some((source) => addressOf(source)?.startsWith(`${address}.`))) continue;
        missing.set(address, [...(missing.get(address) ?? []), `app/${file}:${index + 1}`]);
      }
    });
}
for (const [address, places] of [...missing].sort()) console.log(`${address}\n  ${places.join('\n  ')}`);
console.log(`${pages.size} pages; ${missing.size} addresses lead nowhere`);
