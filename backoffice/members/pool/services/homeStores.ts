/*
 * Lists the members who moved to or from the store in view within the asked period, latest move
 * first, with the store they came from.
 */
import { storeSeen } from '../../../stores/staff';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { service } from '../../../server/service';
import { day } from '../../../server/days';
import { memberRow } from '../../rows';

service(
  'mira-service-mobile/api/mobile/transfer/query',
  { form: 'microservice GET', keys: 'pageIndex pageSize type depotId date' },
  (ask) => {
    const { db, user, text } = ask;
    const store = storeSeen(ask);
    // Type 1 asks for members who left this store; any other type asks for those who joined it.
    const side = text('type') === '1' ? 'fromStoreId' : 'toStoreId';
    const found = db.homeStoreChanges
      .filter((change) => change[side] === store?.id && ask.during(change.on))
      .sort((a, b) => b.on.localeCompare(a.on));
    return pageOf(ask, found, ({ memberId, fromStoreId, on }) => {
      // The birthday text below compares month and day alone: slice(5) turns 1990-05-20 into
      // 05-20.
      const member = byId(db.members, memberId)!;
      const former = byId(db.stores, fromStoreId);
      return {
        ...memberRow(db, member, user),
        CREATE_DATE: on,
        OLD_DEPARTMENT_NAME: former?.name ?? '',
        OLD_DEPARTMENT_USER_ID: former?.code ?? '',
        VIP_BIRTHDAY: member.birthday.slice(5) === day().slice(5) ? '今天生日' : '',
      };
    });
  },
);
