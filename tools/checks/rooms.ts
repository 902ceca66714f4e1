// Checks which folders import from which, so that each can be changed without the others.
import { type Finding, importPattern, importsOf, reachedFrom, search, type Sources, targetOf } from './_sources';

/** The floors of core, from the lowest up. Other folders of core may use all of them. */
const floors = ['runtime', 'ui', 'services'];
const roomOf = (file: string) => file.split('/')[1];

function inCore(file: string, reached: string): string | false {
  const ground = floors.slice(0, floors.indexOf(file.split('/')[2]) + 1);
  if (!ground.length) return !/^(core$|app\/core\/)/.test(reached) && 'core knows neither the kit nor a feature.';
  const isBelow = ground.some((floor) => reached.startsWith(`app/core/${floor}/`) || reached === `app/core/${floor}`);
  return !isBelow && `this floor of core is built on ${ground.join(' and ')} alone. Move what needs more up there.`;
}

/** The reason why a file may not import another one. */
function faultOf(file: string, reached: string): string | false {
  if (reached === 'device/contract' || reached.startsWith('app/res/')) return false;
  if (reached.startsWith('device')) return 'the app knows the phone only by the global `device` and device/contract.ts.';
  if (/^(backoffice|tools)/.test(reached))
    return "the app reaches the server by requests only: in a shop the brand's own answers.";
  if (roomOf(file) === 'core') return inCore(file, reached);
  if (reached === 'core' || roomOf(reached) === roomOf(file)) return false;
  if (roomOf(file) === 'kit') return 'the kit stands on "core" and its own files alone.';
  if (reached === 'kit' || reached.includes('/shared/')) return false;
  return 'a feature imports "core", "kit", its own folder and the folders "shared" of others.';
}

export default function rooms(sources: Sources): Finding[] {
  const lines = search(sources, /\.ts$/, importPattern, ([, name], file) => {
    const fault = faultOf(file, targetOf(file, name));
    return fault && `imports "${name}": ${fault}`;
  });
  // Two features may use parts of each other, but no file may depend on itself through its imports.
  const circles = [...sources.keys()].flatMap((file) =>
    importsOf(sources, file)
      .filter((other) => roomOf(other) !== roomOf(file) && reachedFrom(sources, [other]).has(file))
      .map((other) => ({
        file,
        message: `imports ${other}, which leads back here. Move what both need into a file of its own.`,
      })),
  );
  // An add-on that uses a module of its page would get the whole module in place of a default export.
  const defaults = search(sources, /\.ts$/, /^export default\b/gm, () => 'give this export a name.');
  return [...lines, ...circles, ...defaults];
}
