import { type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { record, rowsOf } from 'kit';
import type { Asking, Params } from './_asking';

interface ChartOptions {
  name: string;
  /** The chart's place. The page's template "chart" holds an element of the class `chart`, in which it is drawn. */
  at: string;
  service: Asking;
  query: Params | (() => Params);
  /** What the chart library draws from the reply's rows. */
  option: (rows: ServerRecord[]) => Record<string, unknown>;
}

/** Puts a reply's rows into one record. Without rows there is no record, because the chart would be blank. */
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
