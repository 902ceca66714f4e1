/*
 * Changes one field of a member's record per call, lists the cities, and reads and writes which
 * kinds of text messages a member refuses. The refusals are booleans on the member but travel as
 * "1" and "0", under other key names for writing than for reading.
 */
import { areaList } from '@vant/area-data';
import { Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { changeField, fieldNames } from '../record';

service(
  'miraBillsVipService.vip.archives.UpdateVipInforByUncertainFields',
  {
    form: 'invokeV3Java',
    keys: `v1{ department_id query_type=0 query_value vip_department_id ${fieldNames.map((name) => `${name}?`).join(' ')} }`,
    whose: { query_value: 'member', vip_department_id: 'anybody: it is compared with the member’s' },
  },
  (ask) => {
    const member = memberOf(ask);
    // Refuses the change before anything is written if the member now belongs to another store
    // than the one the caller names.
    if (ask.text('vip_department_id') !== member.storeId) throw new Refusal('该会员已转到其他店铺');
    // The order of `fieldNames` decides, not that of the call: if several fields are sent, the
    // first match is changed and the others are ignored.
    const name = fieldNames.find((one) => one in ask.params);
    if (!name) throw new Refusal('没有要修改的内容');
    changeField(ask.db, member, name, ask.text(name));
  },
);

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipCityList', { form: 'invoke', keys: '' }, () =>
  Object.entries(areaList.city_list).map(([DICT_ID, DICT_NAME]) => ({ DICT_ID, DICT_NAME })),
);

const smsKeys = 'vipcode vip_id depot_id';

service('Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_VipMsgControl', { form: 'invoke', keys: smsKeys }, (ask) => {
  const { refusesSms, refusesSalesSms, refusesCodeSms } = memberOf(ask);
  // The default turns a flag that was never set into "0".
  const mark = (refuses = false) => (refuses ? '1' : '0');
  return [{ vip_nogetsms: mark(refusesSms), vip_nogetbricode: mark(refusesSalesSms), vip_nogetusecode: mark(refusesCodeSms) }];
});

service(
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_InPut_VipMsgControl',
  { form: 'invoke', keys: `${smsKeys} vip_nogetindsms vip_nogetsalesms vip_nogetcodesms` },
  (ask) => {
    // Any value but "1", even an empty one, clears the refusal. All three flags are written each
    // time, so a caller has to send all three to keep them.
    const refuses = (key: string) => ask.text(key) === '1';
    Object.assign(memberOf(ask), {
      refusesSms: refuses('vip_nogetindsms'),
      refusesSalesSms: refuses('vip_nogetsalesms'),
      refusesCodeSms: refuses('vip_nogetcodesms'),
    });
  },
);
