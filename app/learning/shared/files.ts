// The files that belong to an article or a learning material, in a card of their own. The page's style sheet imports
// `attachments.css`.
import { $, rowsOf } from 'core';
import { draw, text } from 'kit';
import { drawAttachments } from './attachments';
import { sizeText } from './fileSize';
import templates from './files.html';

$(document.body).append(templates);

/** Lists the files; nothing when there are none. */
export function drawFiles(place: string, records: unknown): void {
  const files = rowsOf(records).map((file) => {
    const address = text(file, 'attachUrl', 'ATTACHMENT_URL');
    const size = sizeText(text(file, 'fsize'));
    return { address, name: text(file, 'attachTitle', 'ATTACHMENT_TITLE') || address, note: size && `(${size})` };
  });
  if (!files.length) return void $(place).empty();
  draw(place, 'files', { count: files.length });
  drawAttachments($(place).find('.attachments'), files);
}
