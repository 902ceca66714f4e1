import { $, type ServerRecord } from 'core';
import { request, text } from 'kit';

/**
 * Shows what a style is called, and its code until the server has told it.
 * Call it again whenever something else has come: it only asks for what is still missing.
 */
export function styleName(code: string, ofStyle: ServerRecord): () => void {
  let asked: Promise<void> | undefined;
  const ask = async () => {
    const name = text((await request('B345', ofStyle)).data, 'STYLE_NAME');
    $('.style-name').text(name || code);
    if (!name) asked = undefined;
  };
  return () => void (asked ??= ask());
}
