import { changePage } from 'core';
import { form, text } from 'kit';
import { me } from '../../_person';
import { Check } from '../../profile/_checks';
import { chosen, Field, must } from '../../profile/_fields';
import { payoutAccounts } from '../../profile/_payoutAccounts';
import { readUser } from '../../profile/_record';
import { drawRows, fillRows, gather, isTouched } from '../../profile/_rows';
import type { page } from './index';

const services = 'MiraBrelService.drp.user';

let region = { province: '', city: '', district: '' };

/** Keeps the names of the regions as they are, because not all of them end in "省", "市" or "区". */
async function onSelectAddress(): Promise<void> {
  const choice = await form.rowOf('user_ssq').showAddressSelect(region);
  if (!choice) return;
  const { province, city, district, address } = choice;
  region = { province, city, district };
  form.fill('user_ssq', address);
}

/** In this edition the user is a distributor, with a home region and bank accounts. */
changePage<typeof page>({
  drawForm() {
    drawRows(
      [must(Field.name), Field.sex('1', '2', '0'), must(Field.mobile), must(Field.birthday)],
      [chosen('user_ssq', '所在地区', onSelectAddress), must(Field.code), Field.shift, Field.remark],
    );
    payoutAccounts.showAccounts();
  },

  getClerkInfo: () => readUser(me().USERID, `${services}.QueryDrpUserDetailService`, '获取用户信息失败'),

  setClerkInfo(record) {
    const isOwn = isTouched('user_ssq');
    fillRows(record);
    if (isOwn) return;
    const [province, city, district] = ['user_province', 'user_city', 'user_district'].map((name) => text(record, name));
    region = { province, city, district };
    form.fill('user_ssq', [...new Set([province, city, district])].join(''));
  },

  getModifyClerkInfos: () => ({
    ...gather(),
    user_province: region.province,
    user_city: region.city,
    user_district: region.district,
  }),

  checks: () => [
    Check.given('user_mobile'),
    Check.mobile,
    Check.given('user_name'),
    Check.given('user_birthday'),
    Check.given('user_code'),
  ],

  saveService: () => `${services}.UpdateDrpUserService`,
  tellHome() {},
  codeExtras: () => ({}),
});
