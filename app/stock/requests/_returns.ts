export const paging = ({ page: pageIndex, size: pageSize }: { page: number; size: number }) => ({ pageIndex, pageSize });

/** The server adds up these fields, though the list shows no totals. */
const summary = JSON.stringify([
  { name: 'BILL_ID', expr: '', type: 'COUNT' },
  { name: 'BILL_NUM', expr: '', type: 'SUM' },
  { name: 'BILL_XSUM', expr: '', type: 'SUM' },
]);

export const openQuery = (asked: { page: number; size: number }) => ({ ...paging(asked), summary });
