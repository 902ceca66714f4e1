// The log of a document's approval. The page needs a `<div class="list log folded"></div>` and a template "log".
import { $, definePage, type ServerRecord } from 'core';
import { list, text } from 'kit';
import { flowTypeOf, timeOf } from './_flow';

/** The number of entries that the style sheet shows before the log is unfolded. */
const foldedEntries = 5;

const operations: Record<string, string> = { 提交审批: '申请', '通过[完成]': '同意', 撤回: '驳回' };

function fields(entry: ServerRecord): ServerRecord {
  const operation = text(entry, 'OP_TYPE');
  const isRequest = operation === '提交审批';
  return {
    operation: operations[operation] ?? operation,
    OP_USER_TXT: isRequest ? '制单人' : '审批人',
    OP_TIME_TXT: isRequest ? '申请时间' : '审批时间',
    OP_REMARK_TXT: isRequest ? '申请说明' : '审批说明',
    time: timeOf(text(entry, 'OP_DATE')),
  };
}

export function showLog({ p0670_id, flow_type }: ServerRecord): void {
  list({
    at: '.log',
    row: 'log',
    service: 'BBJ0',
    query: { p0670_id, flow_type: flowTypeOf(Number(flow_type)), start: 0, end: 10000 },
    fields,
    empty: '暂无审批记录',
    loaded({ rows, list: log }) {
      $(log).addClass('folded');
      if (rows.length > foldedEntries)
        $('<button type="button" class="load-more" tap="toggleLog">').text('点击查看更多').appendTo(log);
    },
  });
}

definePage({
  toggleLog(_record: unknown, button: HTMLElement) {
    const isFolded = $('.log').toggleClass('folded').hasClass('folded');
    $(button).text(isFolded ? '点击查看更多' : '点击收起');
  },
});
