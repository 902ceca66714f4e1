import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw, templateOf } from '../draw';
import { recordOf } from '../reading';
import { failureBlock, request, type Service } from '../request';
import type { Query } from './choices';
import { tie } from './readingAnew';

interface RecordOptions<T> {
  service: Service;
  query?: Query;
  /** The selector of the record's place. */
  at?: string;
  /** The id of the record's template. */
  row?: string;
  /** More fields for the template, made from the record. */
  fields?: (record: T) => ServerRecord;
  /** The text that shows when the server has no such record. */
  empty?: string;
  /**
   * What the user enters is not inside the record, or the page draws it again after each reading. So the record may be
   * read anew at any time.
   */
  keepsEntries?: boolean;
  /** Called after the record has been drawn, each time. */
  loaded?: (record: T, result: RequestResult) => void;
}

/**
 * Shows one record by its template, as a detail page does, or the figures of a report:
 *
 *     record({ service, query: ({ dates }) => ({ beg_date: dates.start, end_date: dates.end }) });
 *
 * The page holds `<div class="record"></div>` and `<template id="record">`. `reload` reads the record anew, as after a
 * change. `refresh` does too, but keeps the old record on the page if reading fails. `restart` first removes the old
 * record, as for another choice.
 */
export function record<T extends ServerRecord = ServerRecord>(
  options: RecordOptions<T>,
): Record<'reload' | 'refresh' | 'restart', () => Promise<void>> {
  const { service, at = '.record', row = 'record', fields, empty = '没有找到', loaded } = options;
  const place = $(at);
  if (!place.length) throw new Error(`The page has no place "${at}" for its record`);
  templateOf(row);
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

  /** Removes the old record before loading: the figures of one period must not stand under the name of another. */
  function restart(): Promise<void> {
    clear();
    return load();
  }

  async function load(isPulled = false, isQuiet = false): Promise<void> {
    const own = ++latest;
    if (!place.children().length) place.addClass('loading');
    query.restart();
    const result = await request(service, query.params({}));
    // The user has entered something since the request, which the answer must not overwrite.
    if (own !== latest || (isPulled && isShown && query.isInUse())) return;
    if (!result.success && isPulled && isShown) return void (isQuiet || VekApiUI.showToast(result.msg || '查询数据失败'));
    // While the record is drawn anew the page keeps its height. Otherwise it would become too short and lose its scroll
    // position.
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
