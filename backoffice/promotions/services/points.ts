/*
 * Serves a member's points changes page by page in two formats. Both read pointsRecord, so sales
 * are included and the newest change comes first.
 */
import { day } from '../../server/days';
import { service } from '../../server/service';
import { inCapitals } from '../../server/spelling';
import { pointsRecord } from '../points';
import { pointsChangeRow } from '../rows';

const halfYearDays = 183;

service(
  'miraBillsVipService.vip.archives.QueryPageVipScoreRecordByVip',
  { form: 'invokeV3Java', keys: 'v1{ filterFields{ sortby=score_date|desc vip_id } pageIndex pageNumber pageSize showPageNo }' },
  (ask) => {
    const { data, total } = ask.page(pointsRecord(ask.db, ask.text('vip_id')));
    // The total is repeated in every row as querycount.
    return { v1: data.map((change) => ({ ...pointsChangeRow(ask.db, change), querycount: total })) };
  },
);

service(
  'mira-service-mobile/api/mobile/vip/sub/score',
  { form: 'microservice', keys: 'pageIndex pageSize vipId type' },
  (ask) => {
    // Type '1' asks for everything: '' sorts before any date. Otherwise changes older than 183
    // days are left out.
    const since = ask.text('type') === '1' ? '' : day(-halfYearDays);
    const changes = pointsRecord(ask.db, ask.text('vipId')).filter(({ date }) => date >= since);
    return ask.page(changes.map((change) => inCapitals(pointsChangeRow(ask.db, change))));
  },
);
