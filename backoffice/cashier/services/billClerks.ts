/*
 * Credits a sale to clerks for the whole bill, for one line, or for all lines with the same SKU.
 * Lists of shares pass through `readShares` and are then stored as `clerkShares` on the bill or on
 * the lines. Calls that only read take the bill from `openBill`, those that write from `ownBill`.
 */
import { readShares, storeClerks } from '../bills/clerks';
import { openBill, ownBill } from '../bills/open';
import { lineOf } from '../bills/lines';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

service('B73X', { form: 'invokeOld', ...keysOf('depot_id end start?') }, (ask) =>
  ask.page(storeClerks(ask.db, ask.store?.id ?? '').map(({ id, name }) => ({ CLERK_ID: id, CLERK_NAME: name }))),
);

service('B546', { form: 'invokeOld', ...keysOf('depot_id bill_id bill_type') }, (ask) =>
  openBill(ask).clerkShares.map(({ clerkId, percent }) => ({
    CLERK_ID: clerkId,
    CLERK_NAME: byId(ask.db.users, clerkId)?.name ?? '',
    SALE_PERCENT: percent,
  })),
);

service(
  `${checkout}.CheckOutSaveChooseClerk`,
  { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id bill_type bill_makeup clerk_list{ clerk_id sale_percent } }') },
  (ask) => {
    ownBill(ask).clerkShares = readShares(ask.db, ask.json('clerk_list'));
  },
);

service(
  `${checkout}.CheckOutUpdateSubClerk`,
  { form: 'invokeV3Java', ...keysOf('v1{ depot_id billsub_id clerk_id bill_id }') },
  (ask) => {
    // Sets the line's `clerkId` only. Shares that were saved for its SKU stay on the line.
    const line = lineOf(ownBill(ask), ask.text('billsub_id'));
    const clerk = byId(ask.db.users, ask.text('clerk_id'));
    if (!clerk) throw new Refusal('营业员不正确');
    line.clerkId = clerk.id;
  },
);

/** The bill's lines with the SKU that a call names. */
const askedLines = (ask: Ask, bill = openBill(ask)) => bill.lines.filter(({ skuId }) => skuId === ask.text('clothing_id'));

service(
  'BD2G',
  { form: 'invokeOld', ...keysOf('depot_id bill_id clothing_id searchstr pageIndex pageSize start end') },
  (ask) => {
    // The save below gives the lines of one SKU the same shares, so the first line speaks for
    // them. Without shares every clerk is listed with 0.
    const shares = askedLines(ask)[0]?.clerkShares ?? [];
    const clerks = storeClerks(ask.db, ask.store?.id ?? '').filter((clerk) => ask.matches(clerk.name, clerk.code, clerk.jobNo));
    return ask.page(
      clerks.map(({ id, name, code }) => ({
        CLERK_ID: id,
        CLERK_NAME: name,
        CLERK_CODE: code,
        SALE_PERCENT: shares.find(({ clerkId }) => clerkId === id)?.percent ?? 0,
      })),
    );
  },
);

service(
  `${checkout}.CheckOutSaveChooseClerkBySKU`,
  {
    form: 'invokeV3Java',
    ...keysOf('v1{ depot_id bill_id clothing_id bill_type clerk_list{ clerk_id sale_percent clothing_id } }'),
  },
  (ask) => {
    const clerkShares = readShares(ask.db, ask.json('clerk_list'));
    // The first clerk in the list also becomes the line's clerk: with 60 for A and 40 for B, that
    // is A. So the list needs at least one entry. The lines share one array, which must be
    // replaced and not changed in place.
    for (const line of askedLines(ask, ownBill(ask))) Object.assign(line, { clerkShares, clerkId: clerkShares[0]!.clerkId });
  },
);
