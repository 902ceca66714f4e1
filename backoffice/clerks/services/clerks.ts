/*
 * Answers questions about one user, lists users and shifts, and stores a user's photo. An empty
 * user id stands for the caller. Basic data is open to colleagues, with the full record added for
 * those in charge, while the gold account and the photo go through userInCharge first.
 */
import { goldOf } from '../../engagement/gold';
import { byId } from '../../server/lookup';
import { hasInCharge, userInCharge } from '../charge';
import { recordRow, roleRow, userRow } from '../rows';
import { Refusal, service, type Ask } from '../../server/service';

const askedUser = (ask: Ask) => {
  // Only an empty id falls back to the caller; an unknown one is refused.
  const user = byId(ask.db.users, ask.text('user_id') || ask.user.id);
  if (!user) throw new Refusal('用户不存在');
  return user;
};

service(
  'keloBrelService.service.user.QueryDepotClerksubService',
  { form: 'invoke', keys: 'user_id', forLeavers: true },
  (ask) => {
    const user = askedUser(ask);
    // Both branches give a list of one row; recordRow adds private data such as the birthday and
    // the ID card number.
    return [hasInCharge(ask, user) ? recordRow(ask.db, user) : userRow(ask.db, user)];
  },
);

service('keloBrelService.service.menu.PeopleRoleQueryService', { form: 'invoke', keys: 'user_id' }, (ask) =>
  askedUser(ask).roleIds.map((roleId) => roleRow(ask.db, roleId)),
);

service('MiraBrelService.user_extend.QueryUserExtendService', { form: 'invoke', keys: ['user_id', 'userId'] }, (ask) => {
  // The last entry of grades counts as the present one, and a user without grades gets an empty
  // name.
  const { id, grades } = userInCharge(ask, ask.text('user_id') || ask.user.id);
  const { available, earned } = goldOf(ask.db, id);
  return {
    userExtend: {
      USER_ID: id,
      GRADE_NAME: grades.at(-1)?.name ?? '',
      REWARD_SUM: available,
      ACCUMULATED_REWARD_SUM: earned,
    },
    rewardSettings: ask.db.goldRules.map(({ subReason, name, from, gold, note }) => ({
      SUB_TYPE: subReason,
      SUB_TYPE_NAME: name,
      REQUIRE_NUM: from,
      RECEIVE_SUM: gold,
      remark: note,
    })),
    userGrade: grades.map(({ name, level, since }) => ({ grade_name: name, grade_level: level, change_time: since })),
  };
});

service(
  'MiraBrelService.patrol.QueryUserListService',
  { form: 'invoke', keys: 'department_id search pageIndex pageSize user_id?' },
  (ask) => {
    const storeId = ask.text('department_id');
    // An empty department_id lifts the store filter. Users without a password hash are left out.
    const users = ask.db.users.filter((user) => user.passwordHash && !user.hasLeft && (!storeId || user.storeId === storeId));
    return ask.page(
      users.filter((user) => ask.matches(user.name, user.code, user.jobNo, user.mobile)).map((user) => userRow(ask.db, user)),
    );
  },
);

service('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserImg', { form: 'invoke', keys: 'user_id user_img' }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id') || ask.user.id);
  user.photo = ask.text('user_img');
  return [{ user_id: user.id, user_img: user.photo }];
});

// An empty begin is passed on as the timeInterval, so no shift shows a lone dash.
service('keloBrelService.service.classesManage.QueryDepotVqShiftListService', { form: 'invoke', keys: 'depotId' }, ({ db }) =>
  db.shifts.map(({ id, name, alias, begin, end }) => ({
    shiftId: id,
    shiftName: name,
    shiftAlias: alias,
    timeInterval: begin && `${begin}-${end}`,
  })),
);
