import { visibleStores } from '../../server/ask';
import { service } from '../../server/service';

/** The stores by which a user may filter records. */
service(
  'keloBrelService.service.VqCheckDepotByDateQueryFilterService',
  { form: 'invoke', keys: 'user_id pageIndex pageSize' },
  (ask) =>
    ask.page(
      visibleStores(ask.db, ask.user).map(({ id, name }) => ({ DEPARTMENTID: id, DEPARTMENTNAME: name })),
      0,
    ),
);
