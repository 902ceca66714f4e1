import { type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { record, rowsOf } from 'kit';
import type { Asking, Params } from './_asking';

interface ChartOptions {
  name: string;
  /** Where it stands; the page's template "chart" holds its element, of the class `chart`. */
  at: string;
  service: Asking;
  query: Params | (() => Params);
  /** What the chart library draws from the reply's rows. */
  option: (rows: ServerRecord[]) => Record<string, unknown>;
}

/** A reply's rows as one record; none without rows, where a chart would be a blank. */
function asRecord(result: RequestResult): RequestResult {
  const rows = rowsOf(result.data);
  return { ...result, data: rows.length > 0 && { rows } };
}

/** Draws a chart in place of the one before, and tells a failure as a record does. */
export const chart = ({ name, at, service, query, option }: ChartOptions) =>
  record({
    service: (params) => service(params).then(asRecord),
    query,
    at,
    row: 'chart',
    empty: '暂无数据',
    loaded: ({ rows }) => void VekApiUI.createEchartObj(name, `${at} .chart`, option(rows)),
  });
