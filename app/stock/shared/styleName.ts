import { $, type ServerRecord } from 'core';
import { request, text } from 'kit';

/**
 * Shows a style's name, or its code until the name is known. Call this again whenever something else has been loaded: it only
 * asks for a name that is still missing.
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
