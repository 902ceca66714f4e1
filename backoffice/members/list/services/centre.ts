import { service, type Ask } from '../../../server/service';
import { centreFilter } from '../../keys';
import { allOf, filtersOf } from '../filters';
import { audience, inOrder, isFound, pageOf, type Test } from '../listing';

const thisYear = () => new Date().getFullYear();

/** The groups of one edition's member centre, by `queryType`. */
export const groups: { type: string; name: string; test: Test }[] = [
  { type: '', name: '全部', test: () => true },
  { type: '1', name: '今年消费', test: ({ bought }) => bought.last >= `${thisYear()}` },
  { type: '2', name: '往年消费', test: ({ bought }) => bought.last !== '' && bought.last < `${thisYear()}` },
  { type: '3', name: '未消费', test: ({ bought }) => bought.last === '' },
];

/** The test for the conditions of the side filter in that edition. */
export function centreFilterOf(ask: Ask): Test {
  const by = filtersOf(ask);
  return allOf(
    by.whether('bindWechart', ({ openId }) => openId !== ''),
    by.oneOf('vipTypeIds', ({ cardTypeId }) => cardTypeId),
    by.buying('lastconsume', ask.text('isNotBuy') !== '0'),
    by.birthday('birthdayDate'),
    by.amount('sellsum', ({ bought }) => bought.amount),
    by.spending('lastYearSum', ({ soldAt }) => soldAt.startsWith(`${thisYear() - 1}`)),
    by.spending('newYearSum', ({ soldAt }) => soldAt.startsWith(`${thisYear()}`)),
    by.amount('scoreRange', ({ points }) => points),
    by.whether('haveCoupon', ({ coupons }) => coupons > 0),
  );
}

const listKeys = `pageIndex pageSize searchContent vipExtendId orderBy orderType depotId menuType date queryType? ${centreFilter}`;

service('mira-service-mobile/api/mobile/vip/list', { form: 'microservice JSON', keys: listKeys }, (ask) => {
  const group = groups.find(({ type }) => type === ask.text('queryType')) ?? groups[0]!;
  const found = audience(ask).filter(allOf((member) => isFound(ask, member), group.test, centreFilterOf(ask)));
  return pageOf(ask, inOrder(ask, found));
});

service('mira-service-mobile/api/mobile/vip/nums', { form: 'microservice', keys: 'depotId menuType userId date' }, (ask) => {
  const clerkId = ask.text('userId');
  // For the caller's own id the list has all members whom the caller may see. A manager may also ask for one clerk's members.
  const members = audience(ask).filter((member) => clerkId === ask.user.id || member.clerkId === clerkId);
  return groups.map(({ name, test }) => ({ TYPENAME: name, NUM: members.filter(test).length }));
});
