// Markup comes from a template or from the tag `html`, and a value stands in it only where escaping makes it harmless.
// What is handed to .html(…), .append(…) and their kin the linter holds, by the types of app/core/ui/html.ts.
import { type Finding, search, type Sources } from './_sources';

const scripts = /^app\/(?!core\/).*\.ts$/;
const features = /^app\/(?!core\/|kit\/).*\.ts$/;
const markup = /^app\/(?!core\/).*\.(ts|html)$/;
const useTag = 'Put it together with the tag html`…`.';
const noScript = 'no script stands in markup. Name a function of the page with tap="…".';

/** A tag up to a value that stands outside its quotes. */
const unquoted = /<[a-z][\w-]*(?:"[^"]*"|='[^']*'|[^"'`<>$])*\$\{/g;
/** A template string without the tag. A backtick with a bracket or a comma after it ends one instead. */
const untagged = /(?<=[\s(,[])`(?!\s*[)\]}:,;])(?:\s*|[^`\n]*)<[a-z][^`]*(?<!\\)\$\{/g;
/** `$` takes selectors as well as markup: a field of a record would be read as either. */
const fieldOfRecord = /(?<![\w.])\$\(\s*(?!document\.|window\.|event\.)[a-z]\w*(?:\??\.\w+)+\s*[,)]/g;
/** `$` takes selectors as well as markup, and a template is a plain text, so no type tells these from the server's words. */
const fromOutside =
  /(?:(?<![\w.])\$|\bcreateRows|\bgetTemplateHtml)\(\s*(?:(?:text|htmlDecode|decodeURIComponent|\w+\.getVal)\(|(?:result|params|device\.page\.params)\.|[\w.$]+(?:\([^()]*\)[\w.]*)*\.replace(?:All)?\()/g;
/** A choice between names that the page spells out is as good as a name. */
const namedByValue = /\s(?:tap|on[a-zA-Z]+)=(?:"[^"]*?|'[^']*?)\$\{(?!cb:|[^{}?]*\? '\w*' : '\w*'\})/g;
/** The app's own attributes name a function, and begin with "onvek" or go on with a capital, as `onOrderClick`. */
const handler =
  /<[a-z][^<>]*\son(?!vek)(?:[a-z]+|(?:Click|Load|Error|Change|Input|Focus|Blur|Submit|Scroll|Key|Touch|Mouse|Pointer)\w*)=["']/g;

const coversPage = 'a record could bring more styles and cover the page.';
/** In a template a field of the page's own has "cb:". */
const styledByRecord = /\sstyle=(?:"[^"]*?|'[^']*?)\$\{(?!cb:)/g;
/** In a script a plain name is the page's own; a field or what a call answers may be the server's. */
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
  /** The rare exception gives its reason on the line above. */
  const isVouchedFor = ({ file, line }: Finding) => sources.get(file)!.split('\n')[line! - 2]?.includes('// trusted:');
  return rules
    .flatMap(([files, pattern, message]) => search(sources, files, pattern, () => message))
    .filter((one) => !isVouchedFor(one));
}
