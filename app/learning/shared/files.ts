// A card with the files of an article or a learning material. The page's style sheet imports `attachments.css`.
import { $, rowsOf } from 'core';
import { draw, text } from 'kit';
import { drawAttachments } from './attachments';
import { sizeText } from './fileSize';
import templates from './files.html';

$(document.body).append(templates);

/** Shows the files; without files the place stays empty. */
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
