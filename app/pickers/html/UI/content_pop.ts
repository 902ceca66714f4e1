import { $, definePage, getTemplateHtml, VekApiUI } from 'core';
import { richText } from 'kit';

const { template, contentHtml } = device.page.params;

/**
 * An empty page to fill: with a template of the app, which brings its behaviour along, or with markup from the server,
 * in which nothing can act.
 */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const found = template && (await VekApiUI.getTemplates(template));
    $('#content').html(template ? getTemplateHtml(found?.tmpl ?? '', {}) : richText(contentHtml));
    found?.ready?.();
  },
});
