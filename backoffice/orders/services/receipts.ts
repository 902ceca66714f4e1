import { pageOf } from '../../server/paging';
import type { Bill } from '../../cashier/tables/selling';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { headRow } from '../rows';
import { saleOf, salesOf } from '../sales';

const tickets = 'keloBrelService.service.uploadTicket';

const isSubmitted = ({ db }: Ask, { id }: Bill) => byId(db.receipts, id)?.isSubmitted === true;

/** The sales by the state of their receipts, for `selectType`: "1" all, "2" not submitted, "3" submitted. */
const selected = (ask: Ask, type: string) =>
  salesOf(ask).filter((bill) => type === '1' || isSubmitted(ask, bill) === (type === '3'));

service(
  `${tickets}.QueryTicketDataService`,
  { form: 'invoke', keys: 'pageindex pagesize depot_id start_date end_date selectType searchKey' },
  (ask) =>
    pageOf(ask, selected(ask, ask.text('selectType')), (bill) => {
      const receipt = byId(ask.db.receipts, bill.id);
      return {
        ...headRow(ask.db, bill),
        p0670_id: bill.id,
        state: Number(isSubmitted(ask, bill)),
        user_name: receipt?.photos.length ? byId(ask.db.users, receipt.userId)?.name : '',
      };
    }),
);

service(`${tickets}.QueryTicketCountService`, { form: 'invoke', keys: 'depot_id start_date end_date' }, (ask) =>
  Object.fromEntries(['1', '2', '3'].map((type) => [`count${type}`, selected(ask, type).length])),
);

service(`${tickets}.QueryPeceiptPictureService`, { form: 'invoke', keys: 'p0670_id isPc=0' }, (ask) => ({
  photo_url: byId(ask.db.receipts, saleOf(ask, 'p0670_id').id)?.photos.join() ?? '',
}));

function receiptToChange(ask: Ask) {
  const { id } = saleOf(ask, 'p0670_id');
  let receipt = byId(ask.db.receipts, id);
  if (!receipt) ask.db.receipts.push((receipt = { id, photos: [], userId: '', isSubmitted: false }));
  if (receipt.isSubmitted) throw new Refusal('小票已提交，不能再更改');
  return receipt;
}

service(`${tickets}.InsertPeceipitService`, { form: 'invoke', keys: 'p0670_id photo_url user_id' }, (ask) => {
  Object.assign(receiptToChange(ask), { photos: ask.list('photo_url'), userId: ask.user.id });
});

service(`${tickets}.UpdatePeceipitStateService`, { form: 'invoke', keys: 'p0670_id state=1' }, (ask) => {
  const receipt = receiptToChange(ask);
  if (!receipt.photos.length) throw new Refusal('请先上传小票照片');
  Object.assign(receipt, { isSubmitted: true, userId: ask.user.id });
});
