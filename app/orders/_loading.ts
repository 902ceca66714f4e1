import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw, request, rowsOf } from 'kit';

type Params = Record<string, unknown>;

/** Asks a service again and again. A reply that a later request has overtaken is dropped. */
export function latestOf(service: string, use: (result: RequestResult) => void): (params: Params) => Promise<void> {
  let latest = 0;
  return async (params) => {
    const own = ++latest;
    const result = await request(service, params);
    if (own === latest) use(result);
  };
}

/** Stands where something is missing, and asks for it again at a tap. */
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
  params: Params;
  fields?: (line: ServerRecord) => ServerRecord;
  /** In place of drawing them all anew. */
  show?: (lines: ServerRecord[]) => unknown;
  /** An order without lines is as wrong as a failure: both read so, and can be tried again. */
  missing: string;
  failed?: string;
  loaded?: (lines: ServerRecord[]) => void;
}

/**
 * Answers what loads an order's lines into the template "line". The former ones stay until the new ones are there. After a
 * failure only those with fields stay, for somebody may be typing there: a count that may be old is not shown. Quietly it
 * leaves the overlay out: the person goes on meanwhile.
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
  const ask = latestOf(service, ({ success, msg, data }) => {
    if (!success) void VekApiUI.showToast(msg || failed);
    if (!success && $(at as string).has('input').length) return;
    const lines = success ? rowsOf(data) : [];
    if (lines.length) show(lines);
    else offerRetry(at, missing, () => load(), !success);
    loaded?.(lines);
  });

  function load({ isQuiet = false } = {}): Promise<void> {
    if (!isQuiet) VekApiUI.loader.show();
    return ask(params);
  }
  return load;
}
