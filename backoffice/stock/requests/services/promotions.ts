// Requests to sell styles at a lower price.
import { billsOf, heldIn, soldBy } from '../../../goods/queries/book';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeAsked } from '../bills';
import type { PromotionRequest } from '../tables/wishes';

/**
 * Collects style colours in a store's promotion request, submits it and shows requests with their
 * sales and stock. A request begins as '未提交' and becomes '已提交' on submission; '已同意' and '不同意'
 * count as decided. `requestOf` finds the request for the later calls and, when asked to, refuses
 * one that has left the first state. Style colours can therefore be added or removed only before
 * submission.
 */
const bills = 'com.kelo.app.service.billdata';
const form = 'invoke';

/** Adds a style colour to the store's open request. If there is none, a new request is begun. */
service('com.kelo.app.service.sale.AddSalesApplyService', { form, keys: 'depot_id stycolver_id user_id' }, (ask) => {
  const { db, user, text } = ask;
  const styleColorId = text('stycolver_id');
  if (!byId(db.styleColors, styleColorId)) throw new Refusal('没有找到该商品');
  const { id: storeId } = storeAsked(ask);
  const ofStore = db.promotionRequests.filter((one) => one.storeId === storeId);
  // Only a request that awaits its decision blocks the style colour. Once that request is decided,
  // the same style colour can be put on a new one.
  if (ofStore.some(({ state, styleColorIds }) => state === '已提交' && styleColorIds.includes(styleColorId)))
    throw new Refusal('该商品已申请促销，请等待审批');
  // A request is begun only if the store has no open one, so these calls keep at most one open
  // request for each store.
  const open = ofStore.find(({ state }) => state === '未提交');
  if (open?.styleColorIds.includes(styleColorId)) throw new Refusal('该商品已在待提交的申请单中');
  if (open) open.styleColorIds.push(styleColorId);
  else
    db.promotionRequests.push({
      id: db.newId(),
      storeId,
      userId: user.id,
      date: day(),
      kind: '促销',
      state: '未提交',
      suggestion: '',
      opinion: '',
      styleColorIds: [styleColorId],
    });
});

/**
 * With `isOpen`, also requires that the request hasn't been submitted. Calls that change it pass
 * true; the one that shows it accepts every state.
 */
function requestOf(ask: Ask, isOpen = false): PromotionRequest {
  const found = byId(ask.db.promotionRequests, ask.text('bill_id'));
  if (!found) throw new Refusal('申请单不存在');
  if (isOpen && found.state !== '未提交') throw new Refusal('申请单已提交，不能操作');
  return found;
}

const isDone = ({ state }: PromotionRequest) => state === '已同意' || state === '不同意';

service(
  `${bills}.PageQueryCuXiaoBillService`,
  { form, keys: 'roleType depot_id user_id bill_state pageindex pagesize=10' },
  (ask) => {
    const { db, text } = ask;
    const { id: storeId } = storeAsked(ask);
    // `bill_state` '1' selects the decided requests, and any other value those still open or
    // waiting. `filter` makes a new array, so sorting by newest date leaves the stored order
    // alone.
    const found = db.promotionRequests
      .filter((one) => one.storeId === storeId && isDone(one) === (text('bill_state') === '1'))
      .sort((one, other) => other.date.localeCompare(one.date));
    return pageOf(ask, found, ({ id, kind, date, state }) => ({
      BILL_ID: id,
      BILL_TYPE: kind,
      BILL_DATE: date,
      BILL_STATE: state,
    }));
  },
);

service(
  `${bills}.QueryCuxiaoBillService`,
  { form, keys: 'depot_id bill_id pageindex=1 pagesize=20', whose: { bill_id: 'promotionRequests' } },
  (ask) => {
    const { db } = ask;
    const found = requestOf(ask);
    const stores = [storeAsked(ask)];
    // Both figures cover the calling store only. `held` is a map without entries for some style
    // colours, hence the 0 further down.
    const held = heldIn(db, stores);
    const sold = soldBy(db, billsOf(db, stores));
    return {
      data: {
        bill_id: found.id,
        bill_state: found.state,
        bill_date: found.date,
        user_name: byId(db.users, found.userId)?.name ?? '',
        sales_suggest: found.suggestion,
        approval_suggest: found.opinion,
        stycolver_list: found.styleColorIds.map((id) => ({
          stycolver_id: id,
          sale_num: sold(id).pieces,
          stock_num: held.get(id) ?? 0,
        })),
      },
    };
  },
);

service(`${bills}.UpdateCuxiaoBillService`, { form, keys: 'bill_id remark', whose: { bill_id: 'promotionRequests' } }, (ask) => {
  const found = requestOf(ask, true);
  if (!found.styleColorIds.length) throw new Refusal('申请单没有商品，不能提交');
  // The date of the request becomes the day of submission, replacing the day on which it was
  // begun.
  Object.assign(found, { state: '已提交', suggestion: ask.text('remark'), date: day() });
});

/** Status 5 says that the last line was deleted, and the request with it. */
service(
  `${bills}.DeleteStycolverService`,
  { form, keys: 'stycolver_id bill_id', whose: { bill_id: 'promotionRequests' } },
  (ask) => {
    const found = requestOf(ask, true);
    found.styleColorIds = found.styleColorIds.filter((id) => id !== ask.text('stycolver_id'));
    if (found.styleColorIds.length) return 1;
    // A request without style colours isn't kept, so the next one that the store adds begins a new
    // request.
    ask.db.promotionRequests = ask.db.promotionRequests.filter((one) => one !== found);
    return 5;
  },
);
