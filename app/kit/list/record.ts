import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw } from '../draw';
import { recordOf } from '../reading';
import { failureBlock, request, type Service } from '../request';
import { drawTabs, type Query, type Tabs, templateOf, tie } from './choices';

interface RecordOptions<T> {
  service: Service;
  query?: Query;
  tabs?: Tabs;
  /** Where the record is shown. */
  at?: string;
  /** Id of its template. */
  row?: string;
  /** More fields for the template, as in a list. */
  fields?: (record: T) => ServerRecord;
  /** What stands there when the server has no such record. */
  empty?: string;
  /** What is entered stands elsewhere on the page, or is drawn again by it: the record may be read anew whenever that helps. */
  keepsEntries?: boolean;
  /** Called after each drawing. */
  loaded?: (record: T, result: RequestResult) => void;
}

/**
 * Shows one record by its template, as a detail page does, or the figures of a report:
 *
 *     record({ service, query: ({ dates }) => ({ beg_date: dates.start, end_date: dates.end }) });
 *
 * The page holds `<div class="record"></div>` and `<template id="record">`. `reload` asks anew, as after a change; so does
 * `refresh`, which leaves what is shown if that fails. `restart` takes it away first, as for another choice.
 */
export function record<T extends ServerRecord = ServerRecord>(
  options: RecordOptions<T>,
): Record<'reload' | 'refresh' | 'restart', () => Promise<void>> {
  const { service, at = '.record', row = 'record', fields, empty = '没有找到', loaded } = options;
  const place = $(at);
  if (!place.length) throw new Error(`The page has no place "${at}" for its record`);
  templateOf(row);
  drawTabs(options.tabs);
  let latest = 0;
  let isShown = false;
  const query = tie(place[0], options.query, {
    reload: restart,
    refresh: (isQuiet) => load(true, isQuiet),
    stop: clear,
    isRecord: !options.keepsEntries,
  });

  function clear(): void {
    latest++;
    isShown = false;
    place.empty();
  }

  /** The figures of one period must not stand under the name of another while the server is asked. */
  function restart(): Promise<void> {
    clear();
    return load();
  }

  async function load(isPulled = false, isQuiet = false): Promise<void> {
    const own = ++latest;
    if (!place.children().length) place.addClass('loading');
    query.restart();
    const result = await request(service, query.params({}));
    // What was entered meanwhile stays.
    if (own !== latest || (isPulled && isShown && query.isInUse())) return;
    if (!result.success && isPulled && isShown) return void (isQuiet || VekApiUI.showToast(result.msg || '查询数据失败'));
    // While it is drawn anew the page would be too short for the person's place.
    const { style } = document.body;
    if (isShown) style.minHeight = `${document.documentElement.scrollHeight}px`;
    place.removeClass('loading').empty();
    const found = recordOf(result.data) as T | undefined;
    isShown = result.success;
    if (!result.success) failureBlock('nodata failed', result, restart).appendTo(place);
    else if (!found) $('<div class="nodata">').text(empty).appendTo(place);
    else {
      draw(place, row, found, fields);
      loaded?.(found, result);
    }
    style.minHeight = '';
  }

  void load();
  return { reload: () => load(), refresh: () => load(true), restart };
}
