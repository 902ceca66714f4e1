import { isStoreUser, VekApi, VekApiUI } from 'core';

const { USERID, USERTYPE, DEPARTID } = VekApi.getLoginUser();

export const ownDepartment = String(DEPARTID ?? '');
export const isOfOffice = String(USERTYPE) === '0';

/** The store whose members all figures of the page are about. */
export const scope = { store: ownDepartment };

/** The parameters that every analysis service takes. */
export const asked = ({ start, end }: { start: string; end: string }) => ({
  user_id: USERID,
  depot_id: scope.store,
  beg_date: start,
  end_date: end,
  is_boss: isStoreUser() ? 0 : isOfOffice ? 1 : 2,
});

/** The period that is chosen now. */
export const period = () => ({ start: VekApiUI._d_begdate ?? '', end: VekApiUI._d_enddate ?? '' });
