import DOMPurify from 'dompurify';
import { type Markup, trustedMarkup } from 'core';

const words = (list: string) => list.split(/\s+/);

// What a text needs to be read. No form, no style sheet, and no id, name, class or `tap`: by those it would act as the app.
const tags =
  words(`a b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6
  hr i iframe img ins li ol p pre s section small source span strike strong sub sup table tbody td tfoot th thead tr u ul video audio`);
const attributes = words('align allowfullscreen alt color colspan controls href poster rowspan src start style type video-url');

/** Styles that can neither leave their box nor fetch anything. */
const harmless =
  /^(color|background-color|font-(size|style|weight)|text-(align|indent|decoration-line)|line-height|letter-spacing)$/;

function keepHarmlessStyles({ style }: HTMLElement): void {
  for (const name of Array.from(style)) if (!harmless.test(name)) style.removeProperty(name);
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
    if (element.hasAttribute('style')) keepHarmlessStyles(element);
    if (element.nodeName === 'IFRAME') confine(element);
    adjust?.(element);
  });
  return trustedMarkup(
    purifier.sanitize(source, { ALLOWED_TAGS: tags, ALLOWED_ATTR: attributes, ALLOW_DATA_ATTR: false, ALLOW_ARIA_ATTR: false }),
  );
}
