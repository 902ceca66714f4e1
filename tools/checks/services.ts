// Finds misspelt names of services and of their keys. The back office refuses these too, but only once a page sends them.
import { loadFeatures } from '../../backoffice/server/features';
import { faultsOfKeys } from '../../backoffice/server/keys';
import { allServices, findService } from '../../backoffice/server/service';
import { membersAround, withoutTexts } from './_objects';
import { type Finding, importsOf, search, type Sources } from './_sources';

/** The keys of the object that begins at a place in the code. Only those that hold a further object have a value. */
const keysAt = (code: string, place: number): object =>
  Object.fromEntries(
    membersAround(code, place).map(([name, at]) => {
      const isObject = code.startsWith(`${name}: {`, at);
      return [name, isObject && keysAt(code, at + name.length + 3)];
    }),
  );

/**
 * The keys that are written out beside a service's name, as in `request(name, { … })`, `save({ service: name, params: { … } })`
 * and `list({ service: worded(name, '…'), query: () => ({ … }) })`.
 */
function keysBeside(code: string, start: number, end: number): object {
  const before = code.slice(0, start).trimEnd();
  const [argument] = /^,\s*\{/.exec(code.slice(end)) ?? [];
  if (before.endsWith('(') && argument) return keysAt(code, end + argument.length);
  if (!/ service:(?: \w+\()?$/.test(before)) return {};
  const [, at = 0] = membersAround(code, start).find(([name]) => name === 'query' || name === 'params') ?? [];
  const [option] = /^(?:params: |query: (?:\([^()]*\) => \()?)\{/.exec(code.slice(at)) ?? [];
  return option ? keysAt(code, at + option.length) : {};
}

/** These keys are for `VekApi`, not for the service: they say how to send the call. */
const ofCall = /"(method_type|content_type|timeout)"/;

export default async function services(sources: Sources): Promise<Finding[]> {
  const failure = await loadFeatures().catch((error: Error) => error);
  if (failure) return [{ file: '', message: `The back office doesn't start: ${failure.message}` }];
  const declared = allServices().map(({ name }) => name);
  const rootOf = (name: string) => name.split(/[./]/, 1)[0];
  const roots = new Set(declared.map(rootOf));
  /** Whether a text means a service: it is a legacy code, ends as most names do, or begins like a declared one. */
  const isOfService = (text: string) =>
    /^B[A-Z\d]{3}$|^(\w+\.){2,}\w+Service$/.test(text) || (/[./]/.test(text) && roots.has(rootOf(text)));
  /** All names, and their beginnings, as the app keeps a common beginning in a constant. */
  const known = new Set(
    declared.flatMap((name) => [name, ...[...name.matchAll(/[./_]/g)].map(({ index }) => name.slice(0, index))]),
  );

  /** A template's text with its constants put in, up to the first value that isn't a constant. */
  function filled(template: string, file: string): string {
    const constant = (name: string): string | undefined => {
      for (const one of [file, ...importsOf(sources, file)]) {
        const declaration = new RegExp(`${one === file ? '' : 'export '}const ${name} = ['\`](.*)['\`];`);
        const [, text] = declaration.exec(sources.get(one)!) ?? [];
        if (text !== undefined) return filled(text, one);
      }
    };
    return template.replace(/\$\{(\w+)\}/g, (value, name) => constant(name) ?? value).replace(/\$\{.*/, '');
  }

  // The runtime only sends what others ask for.
  return search(sources, /^app\/(?!core\/runtime\/).*\.ts$/, /'([^'\s]*)'|`([^`\s]*)`/g, (found, file) => {
    const [written, text, template] = found;
    const name = text ?? filled(template, file);
    if (!isOfService(name)) return false;
    const service = findService(name);
    if (!service) return !known.has(name.replace(/[./_]$/, '')) && `the back office has no service "${name}".`;
    const keys = keysBeside(withoutTexts(found.input), found.index, found.index + written.length);
    const faults = service.sets.map((set) =>
      faultsOfKeys(keys, set).filter((fault) => fault.startsWith('unknown') && !ofCall.test(fault)),
    );
    const [nearest] = faults.sort((one, other) => one.length - other.length);
    return nearest.length > 0 && `service "${name}" refuses this call: ${nearest.join(', ')}.`;
  });
}
