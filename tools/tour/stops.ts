import { readFileSync } from 'node:fs';
import type { Opening, Openings } from '.';
import { addressOf, editions, editionSuffix, filesBelow, isOwn } from '../files';

/** A page for the tour, or an edition's variant of one. */
export interface Stop {
  /** The name, as "html/vip/add" or "html/vip/add_tkw". */
  name: string;
  /** The address of the page's markup. A variant that only adds a script or a style sheet has the address of its base page. */
  address: string;
  /** The page's source file, from the project's root. */
  source: string;
  openings: Opening[];
}

export interface Listed {
  file: string;
  openings: Openings;
}

/** Finds the openings of each page. `sources` are the files of the app; `strays` lists the openings without a page. */
export function plan(sources: string[], lists: Listed[]): { stops: Stop[]; strays: { file: string; fault: string }[] } {
  const files = sources.flatMap((source) => {
    const [, name, kind] = /^((?:.*\/)?[^_/][^/.]*)\.(html|ts|css)$/.exec(addressOf(source.slice('app/'.length)) ?? '') ?? [];
    return name ? [{ source, name, isMarkup: kind === 'html' }] : [];
  });
  const pages = new Map(files.filter(({ isMarkup }) => isMarkup).map(({ name, source }) => [name, source]));
  const variant = new RegExp(`^(.+)_(${Object.keys(editions()).join('|')})$`);
  const all = new Map(pages);
  for (const { name, source } of files) if (!all.has(name) && pages.has(variant.exec(name)?.[1] ?? '')) all.set(name, source);

  const given = new Map<string, { file: string; openings: Opening[] }>();
  const strays = [];
  for (const { file, openings } of lists) {
    for (const [name, own] of Object.entries(openings)) {
      const other = given.get(name)?.file;
      if (!all.has(name)) strays.push({ file, fault: `${file} opens "${name}", which is no page` });
      else if (other)
        strays.push(...[file, other].map((one) => ({ file: one, fault: `${other} and ${file} both open "${name}"` })));
      else given.set(name, { file, openings: [own].flat() });
    }
  }

  const stops = [...all].map(([name, source]): Stop => {
    const [, base = name, edition] = variant.exec(name) ?? [];
    const { openings = [] } = given.get(name) ?? given.get(base) ?? {};
    const address = pages.has(name) ? name : base;
    return {
      name,
      address,
      source,
      openings: openings.map((opening) => (edition ? ({ ...opening, edition } as Opening) : opening)),
    };
  });
  // Trial pages are used only by tests, which answer their requests themselves. Users never see them.
  const toured = stops.filter(({ source, openings }) => openings.length || !source.startsWith('app/trial/'));
  return { stops: toured.sort((one, other) => one.name.localeCompare(other.name)), strays };
}

/** A template for an edition ("row_tkw") makes a variant of its page, as a style sheet for that edition does. */
const variantsWithin = (markup: string): string[] =>
  [...readFileSync(markup, 'utf8').matchAll(/<template id="([\w-]+)"/g)].flatMap(([, id]) => {
    const suffix = editionSuffix.exec(id)?.[0];
    return suffix && !markup.endsWith(`${suffix}.html`) ? [markup.replace(/\.html$/, `${suffix}.css`)] : [];
  });

/** Plans the tour of the whole app. Broken openings of other features are ignored. */
export async function readPlan(): Promise<ReturnType<typeof plan>> {
  const sources = filesBelow('app').map((file) => `app/${file}`);
  const lists: Listed[] = [];
  for (const file of sources.filter((source) => /[/.]tour\.ts$/.test(source)).sort()) {
    try {
      // The path is written in this form so that the bundler of the developer's server finds the files too.
      const { openings } = await import(`../../app/${file.slice('app/'.length, -'tour.ts'.length)}tour.ts`);
      if (!openings) throw new Error(`${file} exports no "openings"`);
      lists.push({ file, openings });
    } catch (error) {
      if (isOwn(file)) throw error;
      console.warn(`Passed over ${file}: ${(error as Error).message.split('\n')[0]}`);
    }
  }
  return plan([...sources, ...sources.filter((file) => file.endsWith('.html')).flatMap(variantsWithin)], lists);
}
