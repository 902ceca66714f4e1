/*
 * Tells users which distribution roles they have, shows the terms of a role, and lets them apply
 * for one. An applicant finds an introducer in a list or by mobile number, and the application
 * then names that user's id. All three take their candidates from `introducersFor`, so a change of
 * its rule reaches them together. A granted role is a record in `identities`, from which states
 * and later commissions are worked out.
 */
import type { User } from '../../../clerks/tables/people';
import { ownId } from '../../../engagement/gold';
import { pageOf } from '../../../server/paging';
import { Refusal, service } from '../../../server/service';
import { byId } from '../../../server/lookup';
import { earned } from '../../earnings/commissions';
import { identityOf, introducersFor, needsIntroducer, roleOf, stateOf } from '../identities';
import { roles } from '../tables/identities';
import { termsOf } from '../terms';

const services = 'MiraBrelService.drp.user';

/** The caller's roles, with the commission that is expected in each. */
service('MiraBrelService.commission.QueryUserIdentitysService', { form: 'invoke', keys: '' }, ({ db, user }) =>
  roles.map((role) => {
    const state = stateOf(db, user.id, role);
    // A role that the user doesn't have gives an empty string, while one without expected
    // commission gives '0.00'. A frozen role still shows its amount.
    return { identityCode: role, state, earnMoney: state ? earned(db, user.id, role).expected.toFixed(2) : '' };
  }),
);

/** Whether a user sells for any store, as the state of the role FC. */
service('MiraBrelService.drp.background.common.QueryUserIdentityService', { form: 'invoke', keys: 'user_id' }, ({ db, text }) =>
  String(stateOf(db, text('user_id'), 'FC')),
);

service(`${services}.QueryDrpIdentityStipulationService`, { form: 'invoke', keys: 'drp_role_code' }, (ask) => {
  const { title, body } = termsOf(roleOf(ask));
  return { title, content: encodeURIComponent(body) };
});

const introducerRow = ({ id, name, code, mobile, photo }: User) => ({
  USER_ID: id,
  USER_NAME: name,
  USER_CODE: code,
  USER_MOBILE: mobile,
  USER_IMG: photo,
});

service(
  `${services}.PageQueryIntroducerListService`,
  { form: 'invoke', keys: 'pageindex pagesize drp_role_code query_search' },
  (ask) => {
    const found = introducersFor(ask, roleOf(ask)).filter(({ name, code, mobile }) => ask.matches(name, code, mobile));
    return pageOf(ask, found, (user) => ({
      ...introducerRow(user),
      DEPARTMENT_NAME: byId(ask.db.stores, user.storeId)?.name ?? '',
    }));
  },
);

service(`${services}.QueryDrpIntroducerService`, { form: 'invoke', keys: 'drp_role_code user_mobile' }, (ask) => {
  // Users may type a mobile number with a 0 in front, as for a call to another city.
  const mobile = ask.text('user_mobile').replace(/^0/, '');
  // The number must match in full, and only among users who may introduce to this role; anybody
  // else is refused like an unknown number.
  const found = introducersFor(ask, roleOf(ask)).find((user) => user.mobile === mobile);
  if (!found) throw new Refusal('推荐人不存在');
  return introducerRow(found);
});

/** Gives the user the role at once, without a review. */
service(
  `${services}.ApplyForDrpIdentityService`,
  {
    form: 'invoke',
    keys: 'user_id drp_role_code introducer_id',
    whose: { introducer_id: 'anybody: partners bring in people of all stores' },
  },
  (ask) => {
    const { db, user, text } = ask;
    const [userId, role, introducerId] = [ownId(ask, 'user_id'), roleOf(ask), text('introducer_id')];
    if (user.type !== '2') throw new Refusal('只有店铺用户可以申请');
    // A frozen role counts as well, so applying again can't lift the freeze or add a second record
    // for the same user and role.
    if (identityOf(db, userId, role)) throw new Refusal(`您已经是${role}，无需重复申请`);
    // The id comes from the client, so it is checked against the candidates again. For FC it must
    // be another user, enabled and still employed, with an active FCP or SMB role.
    if (needsIntroducer(role) && !introducersFor(ask, role).some(({ id }) => id === introducerId))
      throw new Refusal('推荐人不存在');
    // The role counts as active from here on. For an FC, `introducerId` also decides who earns the
    // partner's share when commissions are booked on later sales.
    db.identities.push({ userId, role, isFrozen: false, introducerId });
  },
);
