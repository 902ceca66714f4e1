// Finds unsafe markup. Markup must come from a template or from the tag `html`, and may contain values only where
// escaping makes them harmless. The arguments of .html(…), .append(…) and the like are checked by the linter, with the
// types of app/core/ui/html.ts.
import { type Finding, search, type Sources } from './_sources';

const scripts = /^app\/(?!core\/).*\.ts$/;
const features = /^app\/(?!core\/|kit\/).*\.ts$/;
const markup = /^app\/(?!core\/).*\.(ts|html)$/;
const useTag = 'Put it together with the tag html`…`.';
const noScript = 'no script stands in markup. Name a function of the page with tap="…".';

/** A tag with a value outside quotes. */
const unquoted = /<[a-z][\w-]*(?:"[^"]*"|='[^']*'|[^"'`<>$])*\$\{/g;
/**
 * A template string with markup but without the tag. A backtick before a bracket or comma is the end of a string, so it
 * doesn't count.
 */
const untagged = /(?<=[\s(,[])`(?!\s*[)\]}:,;])(?:\s*|[^`\n]*)<[a-z][^`]*(?<!\\)\$\{/g;
/** A record's field as the argument of `$`, which accepts selectors as well as markup and would treat the field as either. */
const fieldOfRecord = /(?<![\w.])\$\(\s*(?!document\.|window\.|event\.)[a-z]\w*(?:\??\.\w+)+\s*[,)]/g;
/**
 * A text of the server as the argument of `$` or as a template. The compiler can't find these, as markup and templates
 * are plain texts too.
 */
const fromOutside =
  /(?:(?<![\w.])\$|\bcreateRows|\bgetTemplateHtml)\(\s*(?:(?:text|htmlDecode|decodeURIComponent|\w+\.getVal)\(|(?:result|params|device\.page\.params)\.|[\w.$]+(?:\([^()]*\)[\w.]*)*\.replace(?:All)?\()/g;
/** A value that names a function. A choice between two fixed names is allowed. */
const namedByValue = /\s(?:tap|on[a-zA-Z]+)=(?:"[^"]*?|'[^']*?)\$\{(?!cb:|[^{}?]*\? '\w*' : '\w*'\})/g;
/**
 * A handler in markup. The app's own attributes also begin with "on", but name only a function: "onvek…", or names with
 * a capital as `onOrderClick`.
 */
const handler =
  /<[a-z][^<>]*\son(?!vek)(?:[a-z]+|(?:Click|Load|Error|Change|Input|Focus|Blur|Submit|Scroll|Key|Touch|Mouse|Pointer)\w*)=["']/g;

const coversPage = 'a record could bring more styles and cover the page.';
/** A record's field in a `style` of a template. The page's own fields begin with "cb:" and are allowed. */
const styledByRecord = /\sstyle=(?:"[^"]*?|'[^']*?)\$\{(?!cb:)/g;
/**
 * A value in a `style` of a script. A plain variable is the page's own and allowed; a field or the result of a call may
 * come from the server.
 */
const styledByText = /\sstyle=(?:"[^"]*?|'[^']*?)(?<!\\)\$\{(?!\w+\})/g;

const rules: [files: RegExp, pattern: RegExp, message: string][] = [
  [scripts, untagged, `a value would become markup. ${useTag}`],
  [scripts, /'[^'\n]*<\/?[a-z][^'\n]*'\s*\+|\+\s*'[^'\n]*<\/?[a-z]/g, `a text is joined to markup. ${useTag}`],
  [
    scripts,
    /\b(inner|outer)HTML'?\s*(\+?=(?!=)|:|(?<='),)|insertAdjacentHTML|setHTMLUnsafe|parseHTML|createContextualFragment|srcdoc|document\.write|\.wrap(All|Inner)?\(\w|\$\('<[^']*', \{[^}]*\bhtml\b/g,
    'this turns a text into markup. Use .html(html`…`).',
  ],
  [
    scripts,
    fromOutside,
    "a text would be read as markup. Values go into a template's fields, the server's HTML through richText.",
  ],
  [scripts, /(?:'setRightBtnHtml',|\bh_html:)(?!\s*(?:'|(?:String\()?html`))/g, `this is taken as markup. ${useTag}`],
  [
    features,
    /\btrustedMarkup\b|from 'dompurify'|(?<![.\w])html\(/g,
    "this passes a text off as markup. The server's HTML goes through richText.",
  ],
  [markup, unquoted, 'a value outside quotes could add attributes. Write name="${…}".'],
  [markup, namedByValue, 'a record could name the function. Write its name, or tap="${cb:name}" and give it in `fields`.'],
  [
    scripts,
    /\.(?:attr|setAttribute)\((?:'tap', |\{[^}]*\btap: )(?!'|null|[^?;\n]*\? (?:'|null))/g,
    'a record could name the function. Write its name.',
  ],
  [scripts, fieldOfRecord, 'a text would be read as markup. Show it with .text(…), or find the element by what the page knows.'],
  [/^app\/(?!core\/).*\.html$/, styledByRecord, `${coversPage} Give it in \`fields\` and write style="width: \${cb:width}%".`],
  [scripts, styledByText, `${coversPage} Let the page choose it.`],
  [
    markup,
    /\s(?:href|action|srcdoc|style)=["']\$\{|<iframe[^>]*\ssrc=["']\$\{|\.(?:attr|prop|setAttribute)\('href', (?!'|`\w)/g,
    'a record could bring a script or cover the page. Write the beginning yourself: href="tel:${…}", style="width: ${…}%".',
  ],
  [/\.html$/, /<script(?![^>]*(t-type|text\/html))/g, noScript],
  [markup, handler, noScript],
];

export default function unsafe(sources: Sources): Finding[] {
  /** An exception must have its reason in a comment on the line above. */
  const isVouchedFor = ({ file, line }: Finding) => sources.get(file)!.split('\n')[line! - 2]?.includes('// trusted:');
  return rules
    .flatMap(([files, pattern, message]) => search(sources, files, pattern, () => message))
    .filter((one) => !isVouchedFor(one));
}
