/*
 * Lets a store review the applications of people who want an account there. An application without
 * a review is waiting. Agreeing checks the chosen roles, creates the user and then writes the
 * review; refusing only writes the review. The queries read the same field to tell waiting
 * applications from reviewed ones and to show the outcome.
 */
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { inCapitals } from '../../server/spelling';
import { addUser } from '../accounts';
import { storeInCharge } from '../charge';
import type { Application } from '../tables/applications';
import { storeRoles } from '../tables/people';

const services = 'mira-service-mobile/api/mobile/register';

/**
 * State 1 means reviewed, whether the store agreed or not; the outcome is in what approvals adds
 * to the detail.
 */
const applicationRow = ({ id, storeId, userCode, userType, name, mobile, sex, at, review }: Application) => ({
  id,
  state: review ? 1 : 0,
  departmentId: storeId,
  userCode,
  userType: Number(userType),
  userName: name,
  userMobile: mobile,
  userSex: Number(sex),
  aplDate: at,
});

/** Once the store has agreed, no further approval is needed. */
function approvals(db: Database, { isAgreed, remark, byUserId, at: autDate, roleIds }: NonNullable<Application['review']>) {
  // Spreading false adds nothing, so a refused application has no parentApl.
  return {
    depotApl: {
      state: isAgreed ? 1 : 0,
      stateValue: isAgreed ? '通过' : '不通过',
      remark,
      autUserName: byId(db.users, byUserId)?.name,
      autDate,
      roles: roleIds.map((id) => byId(db.roles, id)?.name),
    },
    ...(isAgreed && { parentApl: { state: 1, stateValue: '通过', remark: '无需上级审批', autUserName: '系统', autDate } }),
  };
}

function askedApplication(ask: Ask): Application {
  const application = byId(ask.db.applications, ask.text('aplId'));
  if (!application) throw new Refusal('注册申请不存在');
  // Called for its check alone; the store it returns isn't needed here.
  storeInCharge(ask, application.storeId);
  return application;
}

service(`${services}/page/user`, { form: 'microservice', keys: 'pageIndex pageSize departmentId querySearch state' }, (ask) => {
  const store = storeInCharge(ask, ask.text('departmentId'));
  // State 1 finds the reviewed applications, any other value the waiting ones.
  const found = ask.db.applications.filter(
    ({ storeId, review, name, userCode, mobile }) =>
      storeId === store.id && Boolean(review) === (ask.text('state') === '1') && ask.matches(name, userCode, mobile),
  );
  // The filter made a new array, so reversing it leaves the table's order alone.
  return ask.page(found.reverse().map((one) => inCapitals(applicationRow(one))));
});

service(`${services}/get/detail/user`, { form: 'microservice GET', keys: 'aplId', whose: { aplId: 'applications' } }, (ask) => {
  const application = askedApplication(ask);
  return { ...applicationRow(application), ...(application.review && approvals(ask.db, application.review)) };
});

service(`${services}/get/depot/role`, { form: 'microservice GET', keys: '' }, ({ db }) =>
  db.roles.filter(({ id }) => storeRoles.includes(id)).map(({ id, name }) => ({ ROLEID: id, ROLENAME: name })),
);

service(
  `${services}/depot/approve`,
  { form: 'microservice', keys: 'state rolesStr remark aplId departmentId autType=2', whose: { aplId: 'applications' } },
  (ask) => {
    const application = askedApplication(ask);
    const { storeId, userCode: code, name, sex, mobile } = application;
    if (application.review) throw new Refusal('该申请已审核');
    const isAgreed = ask.text('state') === '1';
    // Roles that a store can't assign are dropped silently. If one of two sent roles is a store
    // role, the application passes with that one; only when none is left is it refused below.
    const roleIds = isAgreed ? ask.list('rolesStr').filter((id) => storeRoles.includes(id)) : [];
    if (isAgreed && !roleIds.length) throw new Refusal('请选择该用户的职位');
    // The user is added before the review is written: if addUser throws, the application stays
    // open and can be tried again.
    if (isAgreed) addUser(ask.db, { storeId, code, name, sex, mobile, roleIds });
    application.review = { isAgreed, remark: ask.text('remark'), byUserId: ask.user.id, at: now(), roleIds };
  },
);
