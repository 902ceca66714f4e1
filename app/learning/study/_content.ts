// What a learning material consists of: its text, and the files that belong to it. The page's style sheet imports
// `_content.css`.
import { $, html, type Markup, rowsOf } from 'core';
import { draw, richText, text } from 'kit';
import { drawAttachments } from '../shared/attachments';
import { sizeText } from './_fileSize';
import templates from './_content.html';

$(document.body).append(templates);

/** The body as the server's editor wrote it. Its small pictures are shown as they were uploaded. */
export const bodyOf = (source: string): Markup =>
  source ? richText(source.replace(/Style(%2F|\/)(48x60|120x160|450x600)/gi, 'Style$1Original'), 'uri') : html``;

/** Lists the files below the text; nothing when there are none. */
export function drawFiles(place: string, records: unknown): void {
  const files = rowsOf(records).map((file) => {
    const size = sizeText(text(file, 'FSIZE'));
    return { address: text(file, 'ATTACHMENT_URL'), name: text(file, 'ATTACHMENT_TITLE'), note: size && `(${size})` };
  });
  if (!files.length) return void $(place).empty();
  draw(place, 'files', { count: files.length });
  drawAttachments($(place).find('.attachments'), files);
}
