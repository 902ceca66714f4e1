import DOMPurify from 'dompurify';
import { type Markup, trustedMarkup } from 'core';

const words = (list: string) => list.split(/\s+/);

// The elements and attributes that a text needs to be read. Forms, style sheets, ids, names, classes and `tap` are left
// out, as with them foreign markup could act like a part of the app.
const tags =
  words(`a b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6
  hr i iframe img ins li ol p pre s section small source span strike strong sub sup table tbody td tfoot th thead tr u ul video audio`);
const attributes = words(
  'align allowfullscreen alt bgcolor color colspan controls href poster rowspan src start style type video-url width',
);

/** Styles that can neither draw outside their element nor load anything. */
const harmless = new RegExp(
  `^(${words(`color background-color font-(size|style|weight) text-(align|indent|decoration-line) line-height letter-spacing
    vertical-align list-style-type padding-.+ border-(top|right|bottom|left)-.+`).join('|')})$`,
);

/**
 * The text's writers chose widths for a wide screen, so widths are removed. Only a picture keeps its own, as it may be
 * an icon.
 */
function keepHarmlessStyles(element: HTMLElement): void {
  const isPicture = element.nodeName === 'IMG';
  if (!isPicture) element.removeAttribute('width');
  const written = element.getAttribute('style');
  if (!written) return;
  const { style } = element;
  // The server's editor leaves out the ";" after a font's size, without which the browser would ignore the next style too.
  style.cssText = written.replace(/font-size:\s*[\d.]+px/gi, '$&;');
  for (const name of Array.from(style)) if (!harmless.test(name) && !(isPicture && name === 'width')) style.removeProperty(name);
}

/**
 * Videos of other sites come in frames, and their players need scripts. A frame of the app's own site gets none,
 * because its scripts could reach this page.
 */
function confine(frame: Element): void {
  const site = Object.assign(document.createElement('a'), { href: frame.getAttribute('src') ?? '' });
  const isForeign = /^https?:$/.test(site.protocol) && site.origin !== location.origin;
  frame.setAttribute('sandbox', isForeign ? 'allow-scripts allow-same-origin' : '');
}

/** Markup from outside without anything that could run or act as the app. `adjust` is called with every element that stays. */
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
