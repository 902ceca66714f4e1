// Holds the lines between the rooms, so that each can be changed alone: a feature imports `core` and its own folder, and a
// floor of `core` only itself and those below.
import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { filesBelow } from './files';

/** From the ground up. What stands beside the floors stands on all of them. */
const floors = ['runtime', 'ui', 'services'];

/** Why a file may not import what it reaches; empty when it may. */
function faultOf(file: string, reached: string): string {
  const [room, floor] = file.split('/') as [string, string];
  const [other, part] = reached.split('/') as [string, string];
  if (room !== 'core') {
    const isShared =
      other === room || reached === 'core' || reached === 'kit' || (room !== 'kit' && reached.includes('/shared/'));
    return isShared ? '' : 'a feature takes what it shares from "core", and nothing from another feature.';
  }
  const ground = floors.slice(0, floors.indexOf(floor) + 1);
  if (!ground.length || (other === room && ground.includes(part))) return '';
  return `core/${floor} is built on ${ground.join(' and ')} alone, for what stands above is built on it. Move what needs both up there.`;
}

let wrong = 0;
for (const file of filesBelow('app')) {
  if (!file.endsWith('.ts') || /(\.test|fixture)\.ts$/.test(file)) continue;
  for (const [, target] of readFileSync(`app/${file}`, 'utf8').matchAll(/(?:from|import)\s*\(?\s*['"](core|kit|\.[^'"]+)['"]/g)) {
    const reached = target.startsWith('.') ? posix.join(posix.dirname(file), target) : target;
    const fault = target.endsWith('device/contract') ? '' : faultOf(file, reached);
    if (!fault) continue;
    console.error(`app/${file} imports "${target}": ${fault}`);
    wrong++;
  }
}
process.exit(wrong ? 1 : 0);
