// Holds the line between the features: a feature imports `core` and its own folder, so that each can be changed alone.
import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { filesBelow } from './files';

let wrong = 0;
for (const file of filesBelow('app')) {
  const room = file.split('/')[0];
  if (!file.endsWith('.ts') || file.endsWith('.test.ts') || room === 'core') continue;
  for (const [, target] of readFileSync(`app/${file}`, 'utf8').matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)) {
    const reached = posix.normalize(posix.join(posix.dirname(file), target)).split('/')[0];
    if (reached === room || target.endsWith('device/contract')) continue;
    console.error(`app/${file} imports "${target}": a feature takes what it shares from "core", and nothing from another feature.`);
    wrong++;
  }
}
process.exit(wrong ? 1 : 0);
