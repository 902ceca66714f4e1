// Finds misspelt names that pages, records, style sheets and the server share, and that the compiler doesn't check. A
// name that appears only once in the whole project must be wrong: the page would show nothing, or wait for an event
// that is never sent.
import { readFileSync } from 'node:fs';
import { editionSuffix, filesBelow, grouped, isForDevelopers } from '../files';
import { membersAround, withoutTexts } from './_objects';
import { addressed } from './_pages';
import { type Finding, reachedFrom, search, type Sources } from './_sources';

/**
 * Correct names that appear only once, because their other place is outside the project: in the server, a library, the
 * brand's own styles or another of its apps.
 */
const outside = new Set(
  [
    'MENU_REMARK MENU_ICON_COLOR BIRTH_INFO COUPONTYPE_REMARK companytype',
    'loginWinShow onUserMenuChange onRefreshTaskAnswer style_new_show_mode_select ReloadReturnExchangeOrders',
    'title_name depot_info vip_card timeValue',
    'swiper-zoom-container vek-grid-item-main vip-ops-btn-icon vip-ops-btn-name msg-list-item menu-items return-num',
    'c-location ch-type cls-type ch-item ch-score record-depots cls-spans cls_title dvs-title qt zdtime',
  ].flatMap((names) => names.split(' ')),
);

const advice = 'Is it misspelt? If only a server, a library or another app knows it, list it in tools/checks/spelling.ts.';

/** The form in which names are compared, because the server writes the same name in several ways. */
const plain = (name: string) => name.replace(/[-_]/g, '').toLowerCase();

/** Counts how often each word appears in these texts. */
function countWords(texts: string[]): Map<string, number> {
  const written = new Map<string, number>();
  for (const text of texts) for (const [word] of text.matchAll(/[\w-]+/g)) written.set(word, (written.get(word) ?? 0) + 1);
  const counts = new Map<string, number>();
  for (const [word, count] of written) counts.set(plain(word), (counts.get(plain(word)) ?? 0) + count);
  return counts;
}

/** Reads the files that aren't part of the app but use its names: the back office, the tests, the tour and the gallery. */
function readBeside(): string[] {
  const inApp = filesBelow('app').filter(isForDevelopers);
  const below = ['backoffice', 'tools/gallery'].flatMap((folder) => filesBelow(folder).map((file) => `${folder}/${file}`));
  const files = [...below, ...inApp.map((file) => `app/${file}`)].filter((file) => /\.(ts|html)$/.test(file));
  return files.map((file) => readFileSync(file, 'utf8'));
}

export default function spelling(sources: Sources, beside = readBeside()): Finding[] {
  const texts = [...sources.values(), ...beside];
  const counts = countWords(texts);
  // Some names are composed in the code, as `${role}_img`.
  const ends = [...new Set(texts.flatMap((text) => text.match(/(?<=\$\{\w+\})_\w+(?=`)/g) ?? []))];
  const isPutTogether = (name: string) => ends.some((end) => name.endsWith(end) && counts.has(plain(name.slice(0, -end.length))));
  const isKnown = (name: string) => counts.get(plain(name))! > 1 || outside.has(name) || isPutTogether(name);
  const judge = (what: string, names: Iterable<string>) => {
    const slip = [...names].find((name) => !isKnown(name));
    return slip !== undefined && `nothing else knows the ${what} "${slip}". ${advice}`;
  };

  const pages = grouped(addressed(sources), ({ name }) => name.replace(editionSuffix, ''));
  const ofEveryPage = countWords([...sources].flatMap(([file, text]) => (/^app\/(core|kit|shell)\//.test(file) ? [text] : [])));
  /** The window parameters that none of these pages reads. Parameters that every window knows are left out. */
  function unread(members: [name: string, index: number][], addresses: string[]) {
    const special = members.filter(([name]) => !outside.has(name) && !ofEveryPage.has(plain(name)));
    if (!special.length) return [];
    const files = addresses.flatMap((address) => pages.get(address)?.map(({ file }) => file) ?? []);
    const known = countWords([...reachedFrom(sources, files)].map((file) => sources.get(file)!));
    return special.filter(([name]) => !known.has(plain(name)));
  }
  function parameters(file: string, text: string): Finding[] {
    const code = withoutTexts(text);
    // A template in the window also reads the window's parameters.
    const templates = [...text.matchAll(/\bfile: '(html\/[\w/-]+)'/g)].map(([, address]) => address);
    return [...text.matchAll(/\b(content|url): '(html\/[\w/-]+)'/g)].flatMap(({ 1: kind, 2: address, index }) => {
      let members = membersAround(code, index);
      // An object with a `service` holds the options of a list, not parameters.
      if (members.some(([name]) => name === 'service') || !pages.has(address)) return [];
      if (kind === 'url') {
        const [, params = 0] = members.find(([name, at]) => name === 'params' && code.startsWith('params: {', at)) ?? [];
        members = params ? membersAround(code, params + 'params: {'.length) : [];
      }
      return unread(members, [address, ...templates]).map(([name, at]) => ({
        file,
        line: text.slice(0, at).split('\n').length,
        message: `neither ${address} nor its window reads the parameter "${name}". ${advice}`,
      }));
    });
  }

  /** A parameter that a page reads must be known outside of its file too: to a page that opens it, or to its opening in the tour. */
  const judgeRead = (names: string[], file: string) => {
    const own = countWords([sources.get(file)!]);
    const slip = names.find((name) => counts.get(plain(name)) === own.get(plain(name)) && !outside.has(name));
    return (
      slip !== undefined &&
      `nobody gives the page the parameter "${slip}". Is it misspelt? If not, give it in the page's opening for the tour.`
    );
  };

  return [
    ...search(sources, /\.html$/, /\$\{(?:cb:)?(\w+)\}/g, ([, name]) => judge('field', [name])),
    ...search(sources, /\.ts$/, /(?<![.\w])(?:text|number|flag)\((?:[^()]|\([^()]*\))*\)/g, ([call]) =>
      judge('field', call.match(/(?<=, ')\w+(?=')/g) ?? []),
    ),
    ...search(sources, /\.ts$/, /\bdevice\.page\.params\.(\w+)|\{([^{}]*)\} = device\.page\.params\b/g, ([, name, names], file) =>
      judgeRead(name ? [name] : (names.match(/(?<=(?:^|,)\s*)\w+/g) ?? []), file),
    ),
    // Events of `ask` aren't checked: only the opener names them, and the opened page reads the name from its parameters.
    ...search(sources, /\.ts$/, /\b(?:sendEvent|addEventCallback|hear)\(\s*'(\w+)'/g, ([, name]) => judge('event', [name])),
    ...search(sources, /\.(html|ts)$/, /\sclass="([^"]*)"/g, ([, names]) =>
      judge('class', names.match(/(?<![\w${}.'-])[a-z][\w-]*(?![\w${}.'-])/gi) ?? []),
    ),
    ...search(sources, /\.css$/, /(?<![\w/])\.([a-z][\w-]*)(?=[^;{}]*\{)/gi, ([, name]) => judge('class', [name])),
    ...[...sources].flatMap(([file, text]) => (file.endsWith('.ts') ? parameters(file, text) : [])),
  ];
}
