import { html, type Markup } from 'core';
import { richText } from 'kit';

/** The body of a learning material, as the server's editor wrote it. Its small pictures are shown as they were uploaded. */
export const bodyOf = (source: string): Markup =>
  source ? richText(source.replace(/Style(%2F|\/)(48x60|120x160|450x600)/gi, 'Style$1Original'), 'uri') : html``;
