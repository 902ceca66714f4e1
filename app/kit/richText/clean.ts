import DOMPurify from 'dompurify';
import { type Markup, trustedMarkup } from 'core';

const words = (list: string) => list.split(/\s+/);

// What a text needs to be read. No form, no style sheet, and no id, name, class or `tap`: by those it would act as the app.
const tags =
  words(`a b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6
  hr i iframe img ins li ol p pre s section small source span strike strong sub sup table tbody td tfoot th thead tr u ul video audio`);
const attributes = words(
  'align allowfullscreen alt bgcolor color colspan controls href poster rowspan src start style type video-url width',
);

/** Styles that can neither leave their box nor fetch anything. */
const harmless = new RegExp(
  `^(${words(`color background-color font-(size|style|weight) text-(align|indent|decoration-line) line-height letter-spacing
    vertical-align list-style-type padding-.+ border-(top|right|bottom|left)-.+`).join('|')})$`,
);

/** Widths were chosen on a wide screen. Only a picture keeps its own, which may be that of an icon. */
function keepHarmlessStyles(element: HTMLElement): void {
  const isPicture = element.nodeName === 'IMG';
  if (!isPicture) element.removeAttribute('width');
  const written = element.getAttribute('style');
  if (!written) return;
  const { style } = element;
  // The server's editor leaves out the ";" after a font's size, which would cost the next style too.
  style.cssText = written.replace(/font-size:\s*[\d.]+px/gi, '$&;');
  for (const name of Array.from(style)) if (!harmless.test(name) && !(isPicture && name === 'width')) style.removeProperty(name);
}

/** Films of other sites come in frames, whose players need their scripts. A frame of the app's own site could reach this page. */
function confine(frame: Element): void {
  const site = Object.assign(document.createElement('a'), { href: frame.getAttribute('src') ?? '' });
  const isForeign = /^https?:$/.test(site.protocol) && site.origin !== location.origin;
  frame.setAttribute('sandbox', isForeign ? 'allow-scripts allow-same-origin' : '');
}

/** Markup from outside in which nothing acts. `adjust` sees every element that stays. */
export function cleanMarkup(source: string, adjust?: (element: HTMLElement) => void): Markup {
  const purifier = DOMPurify(window);
  purifier.addHook('afterSanitizeAttributes', (node) => {
    const element = node as HTMLElement;
    keepHarmlessStyles(element);
    adjust?.(element);
    if (element.nodeName === 'IFRAME') confine(element);
  });
  return trustedMarkup(
    purifier.sanitize(source, { ALLOWED_TAGS: tags, ALLOWED_ATTR: attributes, ALLOW_DATA_ATTR: false, ALLOW_ARIA_ATTR: false }),
  );
}
