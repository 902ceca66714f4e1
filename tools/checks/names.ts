// Markup and style sheets name functions, templates, icons, tokens and terms by texts, which no type holds.
import { pagesOf } from './_pages';
import { type Finding, reachedFrom, search, type Sources } from './_sources';

const all = (text: string, pattern: RegExp) => new Set([...text.matchAll(pattern)].map(([, name]) => name));
const taps = /\btap(?:="|: '|', ')(\w+)['"(]/g;
const templateIds = /(?:getTemplateByID\(|\brow: |\bdraw\([^,()]+, )'([\w-]+)'|\$\('#([\w-]+)'\)\.html\(\)/g;

export default function names(sources: Sources): Finding[] {
  const textOf = (files: Iterable<string>, kind: RegExp) =>
    [...files].flatMap((file) => (kind.test(file) ? [sources.get(file)] : [])).join('\n');
  const anywhere = (kind: RegExp) => textOf(sources.keys(), kind);

  const pages = pagesOf(sources).map((files) => reachedFrom(sources, files));
  /** What a file meets in the pages that hold it. The window's templates meet the window. */
  const beside = (file: string) =>
    file.includes('/templates/')
      ? [...sources.keys()].filter((one) => one.startsWith('app/shell/'))
      : pages.flatMap((page) => (page.has(file) ? [...page] : []));
  const functionsIn = (text: string) => all(text, /(?:^\s*|[{,] )(?:async )?(\w+)(?=[(:,]| \})/gm);
  const ofEveryPage = functionsIn(
    [...sources]
      .flatMap(([file, text]) =>
        /^app\/(kit|core)\//.test(file) && /definePage\(|assign\(registry, \{/.test(text) ? [text] : [],
      )
      .join('\n'),
  );

  const icons = all(anywhere(/^app\/icons\/icons\.ts$/), /'(icon-[\w-]+)'/g);
  const styled = all(anywhere(/\.css$/), /\.(icon-[\w-]+)/g);
  const tokens = all(anywhere(/./), /(--[\w-]+)['"]?\s*[:,]/g);
  const terms = all(anywhere(/\/language\//), /\b([A-Z_\d]+)\b/g);
  const features = /^app\/(?!core\/|kit\/).*\.(ts|html)$/;

  return [
    ...search(sources, features, taps, ([, name], file) => {
      const scripts = textOf(beside(file), /\.ts$/);
      const isKnown = !beside(file).length || ofEveryPage.has(name) || functionsIn(scripts).has(name);
      // A shared piece leaves its taps to the pages that draw it.
      return !isKnown && !file.includes('/shared/') && `no function "${name}" stands in this page's definePage.`;
    }),
    ...search(sources, features, templateIds, ([, byName, bySelector], file) => {
      const id = byName ?? bySelector;
      return (
        beside(file).length > 0 &&
        !textOf(beside(file), /\.html$/).includes(`id="${id}`) &&
        `the page has no <template id="${id}">.`
      );
    }),
    ...search(
      sources,
      /^app\/(?!icons\/)/,
      /(?<![\w$/.{])(?:--)?(?<![\w-]-)(icon-[\w-]*\w)(?![\w$-])/g,
      ([, name]) => !icons.has(name) && !styled.has(name) && `there is no "${name}" in app/icons/icons.ts.`,
    ),
    ...search(
      sources,
      /./,
      /var\((--(?!icon-)[\w-]+)\)/g,
      ([, name]) => !tokens.has(name) && `there is no token "${name}" in app/css/tokens.css.`,
    ),
    ...search(sources, features, /\$\{lang:(\w+)\}/g, ([, name]) => !terms.has(name) && `the term table has no "${name}".`),
  ];
}
