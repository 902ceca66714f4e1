import DOMPurify from 'dompurify';
import { $, definePage, VekApiUI } from 'core';

const { template, contentHtml } = device.page.params;

// Films of other sites come in frames, whose players need their scripts. A frame of the app's own site could reach this page.
DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName !== 'IFRAME') return;
  const site = Object.assign(document.createElement('a'), { href: element.getAttribute('src') ?? '' });
  const isForeign = /^https?:$/.test(site.protocol) && site.origin !== location.origin;
  element.setAttribute('sandbox', isForeign ? 'allow-scripts allow-same-origin' : '');
});
const clean = (markup: string) => DOMPurify.sanitize(markup, { ADD_TAGS: ['iframe'], ADD_ATTR: ['allowfullscreen'] });

/**
 * An empty page to fill: with a template of the app, which brings its behaviour along, or with markup from the server,
 * in which nothing can act.
 */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const found = template && (await VekApiUI.getTemplates(template));
    $('#content').html(template ? (found?.tmpl ?? '') : clean(contentHtml ?? ''));
    found?.ready?.();
  },
});
