/*
 * Turns logged requests into rows for a template, newest last in the log but first on the screen.
 * The entries come from the page's parameter if it is given, otherwise from the app's own log.
 */
import { $, Dates, definePage, getTemplateHtml, Vek, VekApi, VekApiUI } from 'core';

type Entry = ReturnType<typeof VekApi.invokeHistory>['items'][number];

/** An answer that took longer than this counts as slow. */
const slowSeconds = 10;
const lineOf = ([name, value]: [string, unknown]) => `${name}：${typeof value === 'object' ? JSON.stringify(value) : value}`;

function rowOf({ method, log_time, source, params, success, status, msg, times }: Entry) {
  // `times` is in milliseconds: 12500 becomes 12.5 and counts as slow, while a missing time counts
  // as 0.
  const seconds = Vek.getFloatValue((times ?? 0) / 1000);
  // Either field may report success, as a number, a boolean or a string, hence the comparison as
  // text. A failed request is shown as broken even if it was slow too.
  const hasWorked = [success, status].some((one) => ['1', 'true'].includes(String(one)));
  const date = Dates.getDate(log_time);
  return {
    method,
    source,
    seconds,
    time: date && Dates.format(date, 'yyyy-MM-dd HH:mm:ss'),
    params: Vek.isObject(params) ? Object.entries(params).map(lineOf).join('\n') : params,
    result: JSON.stringify(method === 'method' ? { status, msg } : { success, msg }),
    state: !hasWorked ? 'broken' : seconds > slowSeconds ? 'slow' : 'fine',
  };
}

/** The last requests of a window or of the whole app, for testers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const given = device.page.params.invoke_history;
    const { items = [] } = given ? Vek.getJson(given) : VekApi.invokeHistory();
    const rows = items.map(rowOf).reverse();
    $('.list').html(getTemplateHtml($('#row').html(), rows));
    $('.nodata').toggleClass('dn', rows.length > 0);
  },
});
