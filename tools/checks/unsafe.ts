// Markup comes from a template or from the tag `html`, and a value stands in it only where escaping makes it harmless.
// What is handed to .html(…), .append(…) and their kin the linter holds, by the types of app/core/ui/html.ts.
import { type Finding, search, type Sources } from './_sources';

const scripts = /^app\/(?!core\/).*\.ts$/;
const features = /^app\/(?!core\/|kit\/).*\.ts$/;
const markup = /^app\/(?!core\/).*\.(ts|html)$/;
const useTag = 'Put it together with the tag html`…`.';

/** A tag up to a value that stands outside its quotes. */
const unquoted = /<[a-z][\w-]*(?:"[^"]*"|[^"'`<>$])*\$\{/g;

const rules: [files: RegExp, pattern: RegExp, message: string][] = [
  [scripts, /(?<=[\s(,[])`(?:\s*|[^`\n]*)<[a-z][^`]*(?<!\\)\$\{/g, `a value would become markup. ${useTag}`],
  [scripts, /'[^'\n]*<\/?[a-z][^'\n]*'\s*\+|\+\s*'[^'\n]*<\/?[a-z]/g, `a text is joined to markup. ${useTag}`],
  [
    scripts,
    /\.(inner|outer)HTML\s*\+?=(?!=)|insertAdjacentHTML|parseHTML|createContextualFragment|\.wrap\w*\(\w/g,
    'this turns a text into markup. Use .html(html`…`).',
  ],
  [
    features,
    /\btrustedMarkup\b|from 'dompurify'|(?<![.\w])html\(/g,
    "this passes a text off as markup. The server's HTML goes through richText.",
  ],
  [markup, unquoted, 'a value outside quotes could add attributes. Write name="${…}".'],
  [
    markup,
    /\btap="[^"]*\$\{(?!cb:)/g,
    'a record could name the function. Write its name, or tap="${cb:name}" and give it in `fields`.',
  ],
  [
    /\.html$/,
    /<script(?![^>]*(t-type|text\/html))|<[^>]*\son(?!vek)[a-z]+="/g,
    'no script stands in markup. Name a function of the page with tap="…".',
  ],
];

export default function unsafe(sources: Sources): Finding[] {
  /** The rare exception gives its reason on the line above. */
  const isVouchedFor = ({ file, line }: Finding) => sources.get(file)!.split('\n')[line! - 2]?.includes('// trusted:');
  return rules
    .flatMap(([files, pattern, message]) => search(sources, files, pattern, () => message))
    .filter((one) => !isVouchedFor(one));
}
