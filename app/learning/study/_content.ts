import { html, type Markup } from 'core';
import { richText } from 'kit';

/** The text of a learning material, with its pictures in full size. */
export const bodyOf = (source: string): Markup =>
  source ? richText(source.replace(/Style(%2F|\/)(48x60|120x160|450x600)/gi, 'Style$1Original'), 'uri') : html``;
