import type { Opening, Records } from '.';
import { readPlan, type Stop } from './stops';

interface Entry {
  /** The text by which a developer finds the page: its title and address, and the user in the opening. */
  label: string;
  address: string;
  opening: Opening;
}

/**
 * The pages of an edition that can be opened alone. Openings that also run code in the page are only for the tour,
 * unless the page has no other opening.
 */
export function entriesOf(stops: Stop[], edition: string): Entry[] {
  const entries = new Map<string, Entry>();
  for (const { address, openings } of stops) {
    for (const opening of openings) {
      const isSpare = opening.run && (opening.from || openings.some(({ run }) => !run));
      if (isSpare || (opening.edition ?? edition) !== edition) continue;
      // The app itself opens the edition's variant, whose opening comes after that of the common page and replaces it.
      const common = (opening.from ?? address).replace(new RegExp(`_${edition}$`), '');
      const label = [opening.title, opening.name, common, opening.user].filter(Boolean).join(' · ');
      entries.set(label, { label, address: common, opening });
    }
  }
  return [...entries.values()];
}

/** The request with which the phone opens the page. Parameters that depend on the records use their present state. */
export function requestFor({ address, opening }: Entry, db: Records) {
  const { title, params = {} } = opening;
  const given = typeof params === 'function' ? params(db) : params;
  const url = `widget://${address}.html`;
  return title === undefined ? { url, params: given } : { url: 'widget://base.html', params: { title, content: url, ...given } };
}

/** Answers the panel beside the phone: with the names of all pages, or if the panel names one, with the request that opens it. */
export async function answerPages({ searchParams }: URL, db: Records): Promise<object> {
  const entries = entriesOf((await readPlan()).stops, searchParams.get('edition') ?? 'base');
  const named = entries.find(({ label }) => label === searchParams.get('page'));
  return named ? requestFor(named, db) : entries.map(({ label }) => label);
}
