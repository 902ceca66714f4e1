/*
 * Serves the enrolment of a member: the store's settings, the card types, a card number, a member
 * search, checks of mobile and identity card, the area pickers and finally the adding to
 * `db.members`. A check answers nothing when all is well and throws a Refusal otherwise. `AddVip`
 * tests the mobile, the card number and the SMS code itself, so it doesn't depend on the page
 * having made the earlier calls.
 */
import { areaList } from '@vant/area-data';
import { day } from '../../../server/days';
import { serves } from '../../../server/rights';
import { Refusal, service, type Ask } from '../../../server/service';
import { findMember } from '../../find';

const archives = 'miraBillsVipService.vip.archives';

service(`${archives}.QueryVipManageTypeService`, { form: 'invokeV3Java', keys: 'v1{ department_id }' }, ({ store }) =>
  store?.keepsChildren ? '1' : '0',
);
service(`${archives}.CheckSmsParamService`, { form: 'invokeV3Java', keys: 'v1{ depot_id }' }, ({ store }) =>
  store?.verifiesMobile ? 1 : 0,
);
// Without a store the list is empty, so no field is reported as required.
service(
  'miraBillsVipService.conversion.QueryVipNotNullData',
  { form: 'invokeV3Java', keys: 'v1{ depot_id }' },
  ({ store }) => store?.requiredMemberFields.map((field_code) => ({ field_code })) ?? [],
);

/** New members can only get the first two card types. The higher ones have to be earned. */
service(`${archives}.QueryVipTypeByDepotIdService`, { form: 'invokeV3Java', keys: 'v1{ depot_id type }' }, ({ db }) =>
  db.cardTypes
    .slice(0, 2)
    .map(({ id, name }) => ({ VIPTYPE_ID: id, VIPTYPE_NAME: name, VIPTYPE_VIRTUAL: '1', VIPTYPE_VIRTUAL_NAME: '虚拟卡' })),
);

// Nothing here ties the number to a member. The page sends it back as `card_id`, and `AddVip`
// refuses it if a member has it by then.
service(`${archives}.GetVipCardId`, { form: 'invokeV3Java', keys: 'v1{ department_id }' }, ({ db }) => ({
  card_id: `81${db.newId()}`,
}));

// The one search text in `vip_name` is compared with card number, name and mobile alike, and an
// empty text matches them all. Members without a card number are left out. The rights are tested
// before the cut to 50, so members whom the caller may not see don't use up places.
service(
  `${archives}.QueryVipInforService`,
  { form: 'invokeV3Java', keys: 'v1{ department_id vip_name card_id vip_mobile }' },
  ({ db, user, text }) =>
    db.members
      .filter(({ cardNo, name, mobile }) => cardNo && [cardNo, name, mobile].some((value) => value.includes(text('vip_name'))))
      .filter((member) => serves({ db, user }, member))
      .slice(0, 50)
      .map(({ cardNo, name, mobile }) => ({ card_id: cardNo, vip_name: name, vip_mobile: mobile })),
);

/**
 * Serves both as a whole service and as the first check on the member's data in `AddVip`, so both
 * give the same refusal.
 */
function refuseKnown({ db, text }: Ask): void {
  const known = db.members.find(({ mobile }) => mobile === text('vip_mobile'));
  if (known) throw new Refusal(`该手机号已是会员：${known.name}`);
}

service('keloBrelService.service.vip.VipPhotoQueryService', { form: 'invoke', keys: 'vip_mobile depot_id' }, refuseKnown);

service(
  `${archives}.QueryExistVipIDCodeService`,
  { form: 'invokeV3Java', keys: 'v1{ department_id vip_idcode }' },
  ({ db, text }) => {
    // An empty code is let through, because members enrolled without an identity card are stored
    // with an empty `idCardNo` and would otherwise count as a match.
    if (text('vip_idcode') && db.members.some(({ idCardNo }) => idCardNo === text('vip_idcode')))
      throw new Refusal('该身份证已是会员');
  },
);

service('BCLN', { form: 'invokeOld', keys: 'depot_id vip_mobile vip_sex vip_name viptype_id' }, ({ db, text }) => {
  // This only asks whether a code exists for the mobile. The code that was typed in is compared in
  // `AddVip`.
  if (!db.smsCodes.has(text('vip_mobile'))) throw new Refusal('请先获取验证码');
});

/** An area's id begins with the digits of the area to which it belongs. */
const areasIn =
  (areas: Record<string, string>, digits: number) =>
  ({ text }: Ask) =>
    Object.entries(areas)
      .filter(([id]) => id.slice(0, digits) === text('parent_id').slice(0, digits))
      .map(([S0400_ID, AREA_NAME]) => ({ S0400_ID, AREA_NAME }));

const ofArea = { parent_id: 'anybody: it is an area of the country' } as const;
// With 0 digits both slices are empty and equal, so each province passes and `parent_id` can be
// left out.
service('BBZV', { form: 'invokeOld', keys: 'parent_id?', whose: ofArea }, areasIn(areaList.province_list, 0));
// Two digits name the province: parent "330000" is cut to "33" and finds cities such as "330100".
service('BBZW', { form: 'invokeOld', keys: 'parent_id', whose: ofArea }, areasIn(areaList.city_list, 2));
// Four digits name the city: parent "330100" is cut to "3301" and finds districts such as
// "330106".
service('BBZX', { form: 'invokeOld', keys: 'parent_id', whose: ofArea }, areasIn(areaList.county_list, 4));

const memberKeys = `vip_mobile vip_name vip_sex viptype_id viptype_virtual card_id vip_yzm vip_idcode vip_code_introduce vip_job
  vip_province vip_town vip_district vip_address vip_remark vip_wechat vip_qq vip_email vip_birthday_year vip_birthday_month
  vip_birthday_day vip_photo vip_extend_id vip_extend department_id vip_channel vip_managemode`;

service(
  `${archives}.AddVip`,
  { form: 'invokeV3Java', keys: `v1{ ${memberKeys} } v2?{ list{ birthday height sex name } }` },
  (ask) => {
    const { db, store, text, json } = ask;
    if (!store) throw new Refusal('店铺不存在');
    refuseKnown(ask);
    if (findMember(db, text('card_id'))) throw new Refusal('会员卡号已被使用，请重新获取');
    // Stores that don't verify mobiles skip this. Where they do, a mobile for which no code was
    // requested gives undefined, which equals no text, so it is refused too.
    if (store.verifiesMobile && db.smsCodes.get(text('vip_mobile')) !== text('vip_yzm')) throw new Refusal('手机号未通过验证');
    // The member is added after the last check, so a refused call leaves no trace. `list` inside
    // `v2` is itself JSON text and needs its own parse; without it the member has no children.
    db.members.push({
      id: db.newId(),
      cardNo: text('card_id'),
      name: text('vip_name'),
      mobile: text('vip_mobile'),
      sex: text('vip_sex') || '0',
      photo: text('vip_photo'),
      birthday: ['year', 'month', 'day'].map((part) => text(`vip_birthday_${part}`)).join('-'),
      storeId: store.id,
      clerkId: text('vip_extend_id'),
      cardTypeId: text('viptype_id'),
      points: 0,
      walletBalance: 0,
      joinedOn: day(),
      cardIssuedOn: day(),
      active: true,
      followerIds: [],
      openId: '',
      isTmall: false,
      province: text('vip_province'),
      city: text('vip_town'),
      district: text('vip_district'),
      address: text('vip_address'),
      remark: text('vip_remark'),
      r: 0,
      f: 0,
      i: 0,
      m: 0,
      qq: text('vip_qq'),
      email: text('vip_email'),
      wechat: text('vip_wechat'),
      jobCode: text('vip_job'),
      idCardNo: text('vip_idcode'),
      introducerCardNo: text('vip_code_introduce'),
      children: JSON.parse(json('v2')?.list ?? '[]'),
    });
  },
);
