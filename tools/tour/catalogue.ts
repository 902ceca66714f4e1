import type { Opening, Records } from '.';
import { readPlan, type Stop } from './stops';

interface Entry {
  /** What a developer may look for: the page's title, its address, and the user whom the opening has in mind. */
  label: string;
  address: string;
  opening: Opening;
}

/**
 * The pages of an edition that can be opened alone. An opening that also runs something in the page is left to the tour,
 * unless the page has no other.
 */
export function entriesOf(stops: Stop[], edition: string): Entry[] {
  const entries = new Map<string, Entry>();
  for (const { address, openings } of stops) {
    for (const opening of openings) {
      const isSpare = opening.run && (opening.from || openings.some(({ run }) => !run));
      if (isSpare || (opening.edition ?? edition) !== edition) continue;
      // The app itself turns to the edition's variant, whose opening comes after that of the common page.
      const common = (opening.from ?? address).replace(new RegExp(`_${edition}$`), '');
      const label = [opening.title, opening.name, common, opening.user].filter(Boolean).join(' · ');
      entries.set(label, { label, address: common, opening });
    }
  }
  return [...entries.values()];
}

/** What the phone opens, with the page's parameters as the records are now. */
export function requestFor({ address, opening }: Entry, db: Records) {
  const { title, params = {} } = opening;
  const given = typeof params === 'function' ? params(db) : params;
  const url = `widget://${address}.html`;
  return title === undefined ? { url, params: given } : { url: 'widget://base.html', params: { title, content: url, ...given } };
}

/** Tells the panel beside the phone which pages there are, or how the one that it names is opened. */
export async function answerPages({ searchParams }: URL, db: Records): Promise<object> {
  const entries = entriesOf((await readPlan()).stops, searchParams.get('edition') ?? 'base');
  const named = entries.find(({ label }) => label === searchParams.get('page'));
  return named ? requestFor(named, db) : entries.map(({ label }) => label);
}
