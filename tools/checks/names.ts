// Finds wrong names of functions, templates, icons, tokens and business words. Markup and style sheets contain these
// names as texts, which the compiler doesn't check.
import { editionCodes, editionSuffix } from '../files';
import { pagesOf } from './_pages';
import { type Finding, reachedFrom, search, type Sources } from './_sources';

const all = (text: string, pattern: RegExp) => new Set([...text.matchAll(pattern)].map(([, name]) => name));
/**
 * Finds a tap in markup, in an object as tap: 'open' and in attr('tap', 'open'). A leading "page."
 * stays in the name, and as the collected functions never have it, page.open is told as a mistake.
 */
const taps = /\btap(?:=["']|: '|', ')((?:page\.)?[\w-]+)['"(]/g;
/**
 * The first group holds the name given to getTemplateByID, row or draw, the second the one in
 * $('#post').html(). From draw('.list', 'post') it takes post.
 */
const templateIds = /(?:getTemplateByID\(|\brow: |\bdraw\((?:[^,()]|\([^()]*\))+, )'([\w-]+)'|\$\('#([\w-]+)'\)\.html\(\)/g;

/**
 * Also takes keys and calls at the start of a line, not only definitions. A surplus name can keep
 * a finding away but never cause one.
 */
const functionsIn = (text: string) => all(text, /(?:^\s*|[{,] |\bpage\.(?=\w+ = ))(?:async )?(\w+)(?=[(:,<]| [}=])/gm);

/** Whether two words differ by no more than one letter that is missing, added, wrong or misplaced. */
function areAlike(one: string, other: string): boolean {
  const shortened = (word: string) => [word, ...[...word].map((_, at) => word.slice(0, at) + word.slice(at + 1))];
  const others = shortened(other.toLowerCase());
  // Without their "a", both raedy and ready become redy, so they are alike.
  return shortened(one.toLowerCase()).some((word) => others.includes(word));
}

export default function names(sources: Sources): Finding[] {
  const textOf = (files: Iterable<string>, kind: RegExp) =>
    [...files].flatMap((file) => (kind.test(file) ? [sources.get(file)] : [])).join('\n');
  const anywhere = (kind: RegExp) => textOf(sources.keys(), kind);

  const pages = pagesOf(sources).map((files) => reachedFrom(sources, files));
  // Joins all pages that contain the file, so a name counts as present if one of them has it. For
  // a file in no page the texts are empty and isInPage is false, which silences the questions
  // about its taps and templates.
  function meet(file: string) {
    const files = file.includes('/templates/')
      ? [...sources.keys()].filter((one) => one.startsWith('app/shell/'))
      : new Set(pages.flatMap((page) => (page.has(file) ? [...page] : [])));
    const [scripts, markup] = [textOf(files, /\.ts$/), textOf(files, /\.html$/)];
    return { isInPage: !!(scripts || markup), scripts, functions: functionsIn(scripts), ids: all(markup, /\sid="([\w-]+)"/g) };
  }
  const met = new Map<string, ReturnType<typeof meet>>();
  /**
   * The functions, templates and scripts of the pages that contain a file. For the window's templates these are those
   * of the window.
   */
  const beside = (file: string) => met.get(file) ?? met.set(file, meet(file)).get(file)!;
  // A template post_tkw satisfies the id post, because its suffix is dropped, but a template post
  // doesn't satisfy the id post_tkw.
  function lacking(id: string, file: string): string | false {
    const { isInPage, ids } = beside(file);
    return (
      isInPage &&
      ![...ids].some((one) => one === id || one.replace(editionSuffix, '') === id) &&
      `the page has no <template id="${id}">.`
    );
  }

  // A tap may name these functions of the kit and core although the page's own files don't have
  // them.
  const ofEveryPage = functionsIn(
    [...sources]
      .flatMap(([file, text]) =>
        /^app\/(kit|core)\//.test(file) && /definePage\(|assign\(registry, \{/.test(text) ? [text] : [],
      )
      .join('\n'),
  );

  const hooks = ['ready', ...all(anywhere(/^app\/(core|kit|shell)\//), /['"](on[A-Z]\w{5,})['"]/g)];
  const code = anywhere(/\.(ts|html)$/);

  const icons = all(anywhere(/^app\/icons\/icons\.ts$/), /'(icon-[\w-]+)'/g);
  const styled = all(anywhere(/\.css$/), /\.(icon-[\w-]+)/g);
  // A style sheet defines a token as --gap: and a script may name it as '--gap', so both forms
  // count.
  const tokens = all(anywhere(/./), /(--[\w-]+)['"]?\s*[:,]/g);
  const terms = all(anywhere(/\/language\//), /\b([A-Z_\d]+)\b/g);
  const features = /^app\/(?!core\/|kit\/).*\.(ts|html)$/;

  return [
    ...search(sources, features, taps, ([, name], file) => {
      // The taps in a shared part are handled by the pages that use it.
      if (ofEveryPage.has(name) || file.includes('/shared/')) return false;
      const { isInPage, functions } = beside(file);
      return isInPage && !functions.has(name) && `no function "${name}" stands in this page's definePage.`;
    }),
    ...search(sources, features, /^ {2}(?:async )?(\w+)\(.*\{$/gm, ([, name], file) => {
      // Exact names are ruled out first, because areAlike holds for equal words too.
      const meant = !hooks.includes(name) && hooks.find((hook) => areAlike(hook, name));
      // Splitting gives one part more than there are occurrences, so more than two parts mean that
      // the name stands somewhere besides its definition. As a function, it searches the whole
      // code only for a suspicious name.
      const isCalled = () => code.split(new RegExp(`\\b${name}\\b`)).length > 2;
      return (
        meant && /(define|change)Page/.test(sources.get(file)!) && !isCalled() && `nobody calls "${name}". Is it "${meant}"?`
      );
    }),
    ...search(sources, features, /\bchangePage\(/g, () => 'nothing holds these names. Write changePage<typeof page>(…).'),
    ...search(sources, features, templateIds, ([, byName, bySelector], file) => lacking(byName ?? bySelector, file)),
    ...search(sources, features, /(?<![.\w])(list|record)(?:<.*>)?\(\{/g, ({ 1: piece, index }, file) => {
      const script = sources.get(file)!;
      const isOfKit = new RegExp(`\\b${piece}\\b[^;]*from 'kit'`).test(script);
      // Options that are spread in may also name another template.
      const mayNameOne = /(^\s*|[{,] )(row[:,]|row \}|\.\.\.\w+(,$| \}\);))/m.test(script.slice(index));
      // A list that names no row needs the template row, and a record that names none needs the
      // template record.
      return isOfKit && !mayNameOne && lacking(piece === 'list' ? 'row' : 'record', file);
    }),
    ...search(sources, features, /<template id="(([\w-]+)_([a-z]+))"/gi, ([, id, base, suffix], file) => {
      const { ids, scripts } = beside(file);
      // If the page has a template post, post_twk is stray unless a script contains this id or
      // puts it together from "post_" and a value.
      const isStray = ids.has(base) && !editionSuffix.test(id) && !scripts.includes(id) && !scripts.includes(`${base}_\${`);
      return isStray && `nothing draws "${id}", and "${suffix}" is none of the editions: ${editionCodes.join(', ')}.`;
    }),
    // Checks classes and tokens, but not ids, file names or words in a text.
    ...search(
      sources,
      /^app\/(?!icons\/)/,
      /(?<![\w$/.{#-]|\b(?:id|for)=")(--)?(icon-[\w-]*\w)(?![\w$-]|\.\w)/g,
      (found, file) => {
        const [written, isToken, name] = found;
        const before = found.input.slice(found.input.lastIndexOf('\n', found.index) + 1, found.index);
        // In markup, a name is text if no tag or quote has opened since the last ">" or the start
        // of the line. Elsewhere it is text if it follows a // comment sign.
        const isText = file.endsWith('.html') ? /(^|>)[^<"]*$/.test(before) : /\s\/\/ /.test(before);
        // What icons.ts lacks may still be defined by the app: --icon-size as a token, or a class
        // by a rule in a style sheet.
        const isKnown = icons.has(name) || (isToken ? tokens.has(written) : styled.has(name));
        return !isKnown && !isText && `there is no "${name}" in app/icons/icons.ts.`;
      },
    ),
    ...search(
      sources,
      /./,
      /var\((--(?!icon-)[\w-]+)\)/g,
      ([, name]) => !tokens.has(name) && `there is no token "${name}" in app/css/tokens.css.`,
    ),
    ...search(
      sources,
      /\.css$/,
      /:has\((?:[^()]|\([^()]*\))*\(?[^()]*:empty/g,
      () => "an iPhone doesn't notice when :empty inside :has() changes. Ask for a child, as :not(:has(> *)).",
    ),
    ...search(sources, features, /\$\{lang:(\w+)\}/g, ([, name]) => !terms.has(name) && `the term table has no "${name}".`),
  ];
}
