import { $, type ServerRecord, VekApiUI } from 'core';
import { draw, latest, request, rowsOf } from 'kit';

/** Says that something is missing. A tap on the message asks for it again. */
export function offerRetry(at: string | JQuery, words: string, retry: () => unknown, hasFailed = true): void {
  const note = $('<div class="nodata" tap="" role="button">').toggleClass('failed', hasFailed).text(words);
  $(at as string)
    .removeClass('loading')
    .empty()
    .append(note.on('click', () => void retry()));
}

interface Lines {
  at: string | JQuery;
  service: string;
  params: Record<string, unknown>;
  fields?: (line: ServerRecord) => ServerRecord;
  /** Shows the lines in another way than by drawing them all anew. */
  show?: (lines: ServerRecord[]) => unknown;
  /** The message when there are no lines, or when they can't be read. Every order has lines, so both can be tried again. */
  missing: string;
  failed?: string;
  loaded?: (lines: ServerRecord[]) => void;
}

/**
 * Answers a function that loads an order's lines into the template "line". The former lines stay until the new ones are there.
 * After a failure only lines with input fields stay, because somebody may be typing there; other lines might show old counts.
 * With `isQuiet` no overlay covers the page.
 */
export function linesLoader({
  at,
  service,
  params,
  fields,
  show = (lines) => draw(at, 'line', lines, fields),
  missing,
  failed = '查询数据失败',
  loaded,
}: Lines): (how?: { isQuiet?: boolean }) => Promise<void> {
  const readLines = latest(() => request(service, params));

  async function load({ isQuiet = false } = {}): Promise<void> {
    if (!isQuiet) VekApiUI.loader.show();
    const result = await readLines();
    if (!result) return;
    const { success, msg, data } = result;
    if (!success) void VekApiUI.showToast(msg || failed);
    if (!success && $(at as string).has('input').length) return;
    const lines = success ? rowsOf(data) : [];
    if (lines.length) show(lines);
    else offerRetry(at, missing, () => load(), !success);
    loaded?.(lines);
  }
  return load;
}
