import { pageOf } from '../../server/paging';
import { received } from '../../cashier/bills/split';
import type { Bill } from '../../cashier/tables/selling';
import { credited, round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { type Ask, service } from '../../server/service';
import { saleDetail, saleRow } from '../rows';
import { findSale, isCompleted, isLarge, saleOf, salesOf, servedBy } from '../sales';

const sale = 'keloBrelService.service.sale';
const clerkSale = 'mira-service-mobile/api/mobile/clerksale';
const invoices = 'Dorv_Payment.dll/Dorv_Payment';

type Find = (ask: Ask) => Bill[];
type Amount = (bill: Bill, ask: Ask) => number;
const rowsOf =
  (find: Find, amountOf: Amount = received) =>
  (ask: Ask) =>
    pageOf(ask, find(ask), (bill) => ({ ...saleRow(ask, bill), order_fsums: round(amountOf(bill, ask)) }));
const totalOf =
  (find: Find, amountOf: Amount = received) =>
  (ask: Ask) => ({ BILL_FSUMS: round(find(ask).reduce((sum, bill) => sum + amountOf(bill, ask), 0)) });

function storeSales(ask: Ask): Bill[] {
  const wanted = ask.text('filter_type');
  const bills = salesOf(ask).filter((bill) => wanted === '0' || isCompleted(ask.db, bill) === (wanted === '2'));
  return ask.text('choose') === '0' ? bills.filter(servedBy(ask.text('clerk_id'))) : bills;
}

const ofStore = {
  form: 'invoke',
  keys: 'clerk_id depot_id choose filter_type invoice_id start_date end_date',
  search: 'invoice_id',
} as const;
service(`${sale}.SalesInvoiceQueryDAOService`, { ...ofStore, keys: `pageindex pagesize ${ofStore.keys}` }, rowsOf(storeSales));
service(`${sale}.SalesInvoiceQueryTotalService`, ofStore, totalOf(storeSales));

/** `orderType` "1" asks only for large bills. */
function clerkSales(ask: Ask): Bill[] {
  const bills = salesOf(ask).filter((bill) => ask.text('orderType') !== '1' || isLarge(ask.db, bill));
  return ask.text('userId') ? bills.filter(servedBy(ask.text('userId'))) : bills;
}

/** The clerk's part of a bill, as in the table of the clerks' sales, which opens these bills. */
const creditedTo: Amount = (bill, ask) => credited(bill, ask.text('userId'));

const ofClerk = {
  form: 'microservice',
  keys: 'pageSize userId depotId orderType date searchValue',
  search: 'searchValue',
} as const;
service(`${clerkSale}/clerksalesub`, { ...ofClerk, keys: `pageIndex ${ofClerk.keys}` }, rowsOf(clerkSales, creditedTo));
service(`${clerkSale}/salesubtotal`, ofClerk, totalOf(clerkSales, creditedTo));

service(`${sale}.SalesInvoiceDecailQueryService`, { form: 'invoke', keys: 'order_id', whose: { order_id: 'bill' } }, (ask) => {
  const { db, text } = ask;
  const bill = findSale(db, text('order_id')) ?? byId(db.channelBills, text('order_id'));
  return bill ? saleDetail(ask, bill) : { endanju: null };
});

/** Customers get an invoice only for money that they have paid, not for a refund. */
service(`${invoices}/Q71_Wosai__ReceiptOder`, { form: 'invoke', keys: 'bill_id' }, (ask) => ({
  enable: received(saleOf(ask, 'bill_id')) > 0 ? '1' : '0',
}));

service(`${invoices}/Q71_Wosai__ReceiptQrUrl`, { form: 'invoke', keys: 'bill_id' }, (ask) => ({
  QrUrl: `${ask.origin}/shop/invoice?bill=${saleOf(ask, 'bill_id').code}`,
}));
