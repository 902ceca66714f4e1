import {
  $,
  createRows,
  failureBlock,
  loadImageUrl,
  recordOf,
  type RequestResult,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';

type Params = Record<string, any>;

export interface RecordOptions<T> {
  /** The service that answers the record, or a function that asks for it in another way. */
  service: string | ((query: Params) => Promise<RequestResult>);
  query?: Params | (() => Params);
  /** Where the record is shown. */
  at?: string;
  /** Id of its template. */
  row?: string;
  /** More fields for the template, as in a list. */
  fields?: (record: T) => Params;
  /** What stands there when the server has no such record. */
  empty?: string;
  /** Called after each drawing. */
  loaded?: (record: T) => void;
}

/**
 * Shows one record by its template, as a detail page does:
 *
 *     record({ service: 'service.clerk.QueryClerkService', query: { user_id: device.page.params.user_id } });
 *
 * The page holds `<div class="record"></div>` and `<template id="record">`. `reload` asks anew, as after a change.
 */
export function record<T extends ServerRecord = ServerRecord>(options: RecordOptions<T>): { reload(): Promise<void> } {
  const { service, query, at = '.record', row = 'record', fields, empty = '没有找到', loaded } = options;
  let latest = 0;

  async function reload(): Promise<void> {
    const load = ++latest;
    if (!$(at).children().length) $(at).addClass('loading');
    const asked = (typeof query === 'function' ? query() : query) ?? {};
    const result = await (typeof service === 'string' ? VekApi.invoke(service, asked) : service(asked));
    if (load !== latest) return;
    $(at).removeClass('loading');
    const found = recordOf(result.data) as T | undefined;
    if (!result.success || result.unanswered) {
      $(at).html(
        failureBlock('nodata failed', result, () => {
          $(at).empty();
          return reload();
        })[0],
      );
    } else if (VekApi.isJSONNull(found)) {
      $(at).html($('<div class="nodata">').text(empty)[0]);
    } else {
      const drawn = createRows(VekApiUI.getTemplateByID(row), [found!], fields);
      $(at).empty().append(drawn);
      loadImageUrl(drawn);
      loaded?.(found!);
    }
  }

  void reload();
  return { reload };
}
