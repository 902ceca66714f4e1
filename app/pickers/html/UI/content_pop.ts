import { $, definePage, getTemplateHtml, VekApiUI } from 'core';
import { richText } from 'kit';

const { template, contentHtml } = device.page.params;

/**
 * An empty page to fill: with a template of the app, whose script runs too, or with markup from the server, in which no script
 * runs.
 */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const found = template && (await VekApiUI.getTemplates(template));
    $('#content').html(template ? getTemplateHtml(found?.tmpl ?? '', {}) : richText(contentHtml));
    found?.ready?.();
  },
});
