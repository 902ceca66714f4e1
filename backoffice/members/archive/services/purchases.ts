/*
 * Gives two paged lists of a member's purchases. Both build their rows with `purchaseRow`; the
 * second also limits the period and adds the year and the total at tag prices.
 */
import { figures, round } from '../../../reports/figures';
import { service } from '../../../server/service';
import { pageOf } from '../../../server/paging';
import { billsOf, billsOfYears } from '../../detail/member';
import { purchaseRow } from '../../purchases';
import type { Bill } from '../../../cashier/tables/selling';

service(
  'keloBrelService.service.vip.ShoppingRecordQueryService',
  { form: 'invoke', keys: 'pageindex pagesize vip_id depot_id' },
  (ask) => pageOf(ask, billsOf(ask), (bill) => purchaseRow(ask, bill)),
);

/** The bill's total at tag prices. */
const tagSum = (bill: Bill) => round(figures([bill]).tagAmount);

service(
  'mira-service-mobile/api/mobile/vip/sub/purchase',
  { form: 'microservice', keys: 'pageIndex pageSize vipId depotId begDate endDate date', period: ['begDate', 'endDate'] },
  (ask) => {
    const [begin, end] = [ask.text('begDate'), ask.text('endDate')];
    // Cuts the time off `soldAt` so that the last day counts in full: "2024-05-31 18:00:00" would
    // sort after "2024-05-31". An empty `begDate` admits every sale, but an empty `endDate` needs
    // its own test.
    const bills = billsOfYears(ask).filter(({ soldAt }) => soldAt >= begin && (!end || soldAt.slice(0, 10) <= end));
    return pageOf(ask, bills, (bill) => ({
      ...purchaseRow(ask, bill),
      bill_year: bill.soldAt.slice(0, 4),
      bill_ssum: tagSum(bill),
    }));
  },
);
