/*
 * Takes in proposals for the position of a store or an office, lists them, and lets a decision on
 * a store's proposal move the store. Each submission adds a waiting proposal to
 * db.positionProposals with its storeId or its officeId filled in, and the queries find it again
 * by that id. An approval changes the stored proposal in place and, if the answer is agreement,
 * copies its coordinates to the store.
 */
import type { Database } from '../../../server/database';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { visibleStores } from '../../../server/ask';
import { storeRow } from '../../../stores/rows';
import { inCapitals } from '../../../server/spelling';
import type { PositionProposal } from '../tables/positions';
import { keysOf } from '../../whose';

const positions = 'keloBrelService.service';
const offices = `${positions}.office`;
const stateNames: Record<string, string> = { 0: '待审批', 1: '已同意', 2: '已拒绝' };

/**
 * Sorts a copy, so the caller's array keeps its order. The times are compared as text.
 */
const latestFirst = (proposals: PositionProposal[]) => [...proposals].sort((a, b) => b.createdAt.localeCompare(a.createdAt));
const ofStore = (db: Database, storeId: string) => latestFirst(db.positionProposals.filter((one) => one.storeId === storeId));

/**
 * The callers count `agreements` over the whole history of the store or office, so all rows of a
 * list carry the same number. A waiting proposal has an empty decidedBy, for which the name falls
 * back to "".
 */
function proposalRow(db: Database, proposal: PositionProposal, agreements: number) {
  const sender = byId(db.users, proposal.createdBy);
  return {
    id: proposal.id,
    state: proposal.state,
    stateDescribe: stateNames[proposal.state],
    updateNum: agreements,
    loc_x: proposal.lng,
    loc_y: proposal.lat,
    createUserName: sender?.name,
    createUserMobile: sender?.mobile,
    create_date: proposal.createdAt,
    sureUserName: byId(db.users, proposal.decidedBy)?.name ?? '',
    sureDate: proposal.decidedAt,
  };
}

/** The position that the call sends. It has to lie in China, as all stores do. */
function askedPosition({ number }: Ask) {
  const [lng, lat] = [number('loc_x'), number('loc_y')];
  // The bounds themselves are accepted. Swapped coordinates are caught too: 30.08 as loc_x and
  // 120.48 as loc_y fail, because 30.08 is below 73.
  if (lng < 73 || lng > 136 || lat < 3 || lat > 54) throw new Refusal('坐标不正确');
  return { lng, lat };
}

const proposed = ({ db, user }: Ask) => ({
  id: db.newId(),
  state: '0',
  createdBy: user.id,
  createdAt: now(),
  decidedBy: '',
  decidedAt: '',
});

service(
  `${positions}.SubmitDepotAddressService`,
  { form: 'invoke', keys: 'departmentId loc_x loc_y departmentAdd UserId' },
  (ask) => {
    // A wrong position is refused here, before the push, so it leaves no proposal behind.
    const place = { storeId: ask.text('departmentId'), officeId: '', ...askedPosition(ask), address: ask.text('departmentAdd') };
    ask.db.positionProposals.push({ ...proposed(ask), ...place });
  },
);

service(
  `${positions}.QueryDepotAddressSubmitedService`,
  { form: 'invoke', keys: ['departmentId', 'departmentId pageindex pagesize'] },
  (ask) => {
    const found = ofStore(ask.db, ask.text('departmentId'));
    // Counted before paging, so the number doesn't depend on which page is asked for.
    const agreements = found.filter(({ state }) => state === '1').length;
    const rowOf = (proposal: PositionProposal) => ({
      ...proposalRow(ask.db, proposal, agreements),
      departmentAdd: proposal.address,
    });
    // Without a page size the answer is a plain array of all rows.
    return ask.text('pagesize') ? pageOf(ask, found, rowOf) : found.map(rowOf);
  },
);

service(`${offices}.SubmitOfficeAddressService`, { form: 'invoke', ...keysOf('office_id loc_x loc_y office_add') }, (ask) => {
  const place = { storeId: '', officeId: ask.text('office_id'), ...askedPosition(ask), address: ask.text('office_add') };
  ask.db.positionProposals.push({ ...proposed(ask), ...place });
});

service(`${offices}.QueryOfficeAddressSubmitedService`, { form: 'invoke', ...keysOf('office_id') }, (ask) => {
  const officeId = ask.text('office_id');
  const found = latestFirst(ask.db.positionProposals.filter((one) => one.officeId === officeId));
  return found.map((proposal) => ({
    ...proposalRow(ask.db, proposal, found.filter(({ state }) => state === '1').length),
    office_add: proposal.address,
  }));
});

service(
  `${positions}.QueryPosAddressRecordsService`,
  {
    form: 'invoke',
    keys: ['departmentName departmentTown pageindex pagesize', 'departmentName departmentCity departmentId pageindex pagesize'],
    search: 'departmentName',
  },
  (ask) => {
    const { db, user, text } = ask;
    // An empty filter lets any store through; otherwise the value has to be equal.
    const fits = (name: string, value: string) => ['', value].includes(text(name));
    const found = visibleStores(db, user).filter(
      ({ id, cityCode, name, code }) => fits('departmentId', id) && fits('departmentTown', cityCode) && ask.matches(name, code),
    );
    return pageOf(ask, found, (store) => {
      const proposals = ofStore(db, store.id);
      // One waiting proposal anywhere in the history makes the store "0"; otherwise the latest
      // proposal decides. From the latest back, "1", "0" gives "0", while "2", "1" gives "2". A
      // store without proposals gets "".
      const state = proposals.some((one) => one.state === '0') ? '0' : (proposals[0]?.state ?? '');
      return { ...inCapitals(storeRow(db, store)), STATE: state };
    });
  },
);

/** An agreed position becomes the store's position, from which distances are measured when clerks clock in. */
service(
  `${positions}.ApproveDepotAddressService`,
  { form: 'invoke', keys: 'id state', whose: { id: 'positionProposals' } },
  (ask) => {
    const { db, user, text } = ask;
    const proposal = byId(db.positionProposals, text('id'));
    // A proposal for an office has an empty storeId, so it finds no store and is refused on the
    // next line.
    const store = byId(db.stores, proposal?.storeId ?? '');
    if (!proposal || !store) throw new Refusal('坐标记录不存在');
    if (user.type !== '0') throw new Refusal('没有审批权限');
    // A proposal is decided once. A second decision could otherwise move the store again or
    // contradict the position it already has.
    if (proposal.state !== '0') throw new Refusal('该坐标已审批');
    const state = text('state');
    if (!['1', '2'].includes(state)) throw new Refusal('未知的审批结果');
    Object.assign(proposal, { state, decidedBy: user.id, decidedAt: now() });
    // A refusal changes only the proposal. The store keeps the position it had.
    if (state === '1') Object.assign(store, { lng: proposal.lng, lat: proposal.lat });
  },
);
