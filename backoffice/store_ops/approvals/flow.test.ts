/*
 * Checks, through the service that lists waiting documents, that a stocktake never waits for its
 * own maker but goes to the next higher approver.
 */
import { expect, type Office, test } from '../../fixture';

test('nobody finds what he has made himself among what waits for him: the one above him does', async ({ office }) => {
  const { db } = office;
  const waiting = async (from: Office, user: string): Promise<string[]> => {
    const page = { pageIndex: 1, pageSize: 15 };
    const v1 = { typeId: '20', qryType: '0', search: '', ...page };
    const service = '/api?method=miraBillsCheckService.flow.PageQueryBIllFlowByUserService';
    const { data } = await from.post(service, JSON.stringify({ dataJson: { ...page, v1 } }), user);
    return data.data.map((row: { P0670_ID: string }) => row.P0670_ID);
  };
  const idOf = (code: string) => db.users.find((user) => user.code === code)!.id;
  const [own, ofClerk] = db.stocktakes.filter(({ storeId }) => storeId === '101');
  // Decisions count as steps already taken, so leftover ones could put these stocktakes past their
  // first step.
  db.decisions = [];
  Object.assign(own!, { state: 'submitted', submittedBy: idOf('manager') });
  Object.assign(ofClerk!, { state: 'submitted', submittedBy: idOf('clerk') });
  db.stocktakes = [own!, ofClerk!];
  expect(await waiting(office, 'manager')).toEqual([ofClerk!.id]);
  // For the manager's own stocktake the steps become branch and office instead of manager and
  // office.
  expect(await waiting(office, 'supervisor')).toEqual([own!.id]);
});
