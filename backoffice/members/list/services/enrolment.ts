import { areaList } from '@vant/area-data';
import { day } from '../../../server/days';
import { Refusal, service, type Ask } from '../../../server/service';
import { findMember } from '../../services/members';

const archives = 'miraBillsVipService.vip.archives';

service(`${archives}.QueryVipManageTypeService`, ({ store }) => (store?.keepsChildren ? '1' : '0'));
service(`${archives}.CheckSmsParamService`, ({ store }) => (store?.verifiesMobile ? 1 : 0));
service(
  'miraBillsVipService.conversion.QueryVipNotNullData',
  ({ store }) => store?.requiredMemberFields.map((field_code) => ({ field_code })) ?? [],
);

/** Higher levels are earned. */
service(`${archives}.QueryVipTypeByDepotIdService`, ({ db }) =>
  db.cardTypes
    .slice(0, 2)
    .map(({ id, name }) => ({ VIPTYPE_ID: id, VIPTYPE_NAME: name, VIPTYPE_VIRTUAL: '1', VIPTYPE_VIRTUAL_NAME: '虚拟卡' })),
);

service(`${archives}.GetVipCardId`, ({ db }) => ({ card_id: `81${db.newId()}` }));

service(`${archives}.QueryVipInforService`, ({ db, text }) =>
  db.members
    .filter(({ cardNo, name, mobile }) => cardNo && [cardNo, name, mobile].some((value) => value.includes(text('vip_name'))))
    .slice(0, 50)
    .map(({ cardNo, name, mobile }) => ({ card_id: cardNo, vip_name: name, vip_mobile: mobile })),
);

function refuseKnown({ db, text }: Ask): void {
  const known = db.members.find(({ mobile }) => mobile === text('vip_mobile'));
  if (known) throw new Refusal(`该手机号已是会员：${known.name}`);
}

service('keloBrelService.service.vip.VipPhotoQueryService', refuseKnown);

service(`${archives}.QueryExistVipIDCodeService`, ({ db, text }) => {
  if (text('vip_idcode') && db.members.some(({ idCardNo }) => idCardNo === text('vip_idcode')))
    throw new Refusal('该身份证已是会员');
});

service('BCLN', ({ db, text }) => {
  if (!db.smsCodes.has(text('vip_mobile'))) throw new Refusal('请先获取验证码');
});

/** An area's id begins with the digits of the one that it lies in. */
const areasIn =
  (areas: Record<string, string>, digits: number) =>
  ({ text }: Ask) =>
    Object.entries(areas)
      .filter(([id]) => id.slice(0, digits) === text('parent_id').slice(0, digits))
      .map(([S0400_ID, AREA_NAME]) => ({ S0400_ID, AREA_NAME }));

service('BBZV', areasIn(areaList.province_list, 0));
service('BBZW', areasIn(areaList.city_list, 2));
service('BBZX', areasIn(areaList.county_list, 4));

service(`${archives}.AddVip`, (ask) => {
  const { db, store, text, json } = ask;
  if (!store) throw new Refusal('店铺不存在');
  // The answer to the first try was lost on its way.
  if (findMember(db, text('card_id'))?.mobile === text('vip_mobile')) return;
  refuseKnown(ask);
  if (findMember(db, text('card_id'))) throw new Refusal('会员卡号已被使用，请重新获取');
  if (store.verifiesMobile && db.smsCodes.get(text('vip_mobile')) !== text('vip_yzm')) throw new Refusal('手机号未通过验证');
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
});
