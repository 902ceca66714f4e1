import { tables } from '../../server/database';

interface Company {
  id: string;
  code: string;
  name: string;
}

export interface Region {
  code: string;
  name: string;
}

export interface City {
  code: string;
  /** Empty for one region: an old record without a name. */
  name: string;
  regionCode: string;
}

interface ManageType {
  id: string;
  name: string;
}

export interface Office {
  id: string;
  name: string;
  companyId: string;
  address: string;
  lng: number;
  lat: number;
}

export interface Store {
  id: string;
  /** The code by which staff know the store, as in "[HZ01]湖滨路店". */
  code: string;
  name: string;
  kind: 'store' | 'warehouse';
  companyId: string;
  regionCode: string;
  cityCode: string;
  manageTypeId: string;
  brandIds: string[];
  contact: string;
  tel: string;
  mobile: string;
  /** The number that gets the code by SMS which allows a return. */
  supervisorMobile: string;
  province: string;
  city: string;
  district: string;
  address: string;
  /** In decimal degrees; null until a position was agreed. */
  lng: number | null;
  lat: number | null;
  /** Above 0: the store also ships goods that were sold by other stores. */
  channelId: number;
  /** Stores that may be recorded as the seller of this store's bills. */
  sellingStoreIds: string[];
  picture: string;
  /** Ids of the users who have marked the store as a favourite. */
  favouriteOf: string[];
  /** Whether the store has a WeChat member shop. */
  hasShop: boolean;
  /** The fields that have to be filled in for a new member. */
  requiredMemberFields: string[];
  /** The store's members are parents, and each member has records of her children. */
  keepsChildren: boolean;
  /** A new member has to confirm the mobile number with a code by SMS. */
  verifiesMobile: boolean;
}

const company = { east: '11', west: '12', north: '13' };

type Row = [
  id: string,
  code: string,
  name: string,
  company: keyof typeof company,
  region: string,
  city: string,
  manageType: string,
  province: string,
  cityName: string,
  district: string,
  address: string,
  lng: number | null,
  lat: number | null,
  channel: number,
];

const rows: Row[] = [
  ['101', 'HZ01', '杭州湖滨路店', 'east', 'E', '0571', '1', '浙江省', '杭州市', '上城区', '湖滨路68号', 120.1642, 30.2541, 501],
  ['102', 'HZ02', '杭州城西店', 'east', 'E', '0571', '1', '浙江省', '杭州市', '西湖区', '文二西路551号', 120.1031, 30.2853, 502],
  ['103', 'HZ03', '杭州滨江店', 'east', 'E', '0571', '2', '浙江省', '杭州市', '滨江区', '江南大道228号', 120.2106, 30.2084, 0],
  ['104', 'SH01', '上海静安店', 'east', 'E', '021', '1', '上海市', '上海市', '静安区', '南京西路1038号', 121.4592, 31.2296, 503],
  ['105', 'SH02', '上海五角场店', 'east', 'E', '021', '2', '上海市', '上海市', '杨浦区', '淞沪路77号', 121.5148, 31.2989, 0],
  ['106', 'NJ01', '南京新街口店', 'east', 'E', '025', '1', '江苏省', '南京市', '秦淮区', '中山南路18号', 118.7846, 32.0415, 0],
  ['107', 'SX01', '绍兴柯桥店', 'east', 'E', '0575', '3', '浙江省', '绍兴市', '柯桥区', '金柯桥大道1066号', null, null, 0],
  ['108', 'CD01', '成都春熙路店', 'west', 'W', '028', '1', '四川省', '成都市', '锦江区', '春熙路南段8号', 104.0781, 30.6557, 504],
  [
    '109',
    'CD02',
    '成都高新店',
    'west',
    'W',
    '028',
    '2',
    '四川省',
    '成都市',
    '武侯区',
    '天府大道北段1199号',
    104.0665,
    30.5798,
    0,
  ],
  ['110', 'CQ01', '重庆观音桥店', 'west', 'W', '023', '1', '重庆市', '重庆市', '江北区', '建新北路16号', 106.5332, 29.5742, 0],
  ['111', 'BJ01', '北京朝阳店', 'north', 'N', '010', '1', '北京市', '北京市', '朝阳区', '朝阳北路101号', 116.5131, 39.9246, 0],
  ['112', 'WH01', '武汉江汉路店', 'north', 'C', '027', '3', '湖北省', '武汉市', '江汉区', '江汉路129号', null, null, 0],
  ['191', 'CK01', '华东总仓', 'east', 'E', '0512', '1', '江苏省', '苏州市', '吴中区', '吴中大道2888号', 120.6189, 31.2611, 0],
  ['192', 'CK02', '西南分仓', 'west', 'W', '028', '1', '四川省', '成都市', '双流区', '物流大道199号', 103.9442, 30.5447, 0],
];

declare module '../../server/database' {
  interface Database {
    companies: Company[];
    regions: Region[];
    cities: City[];
    manageTypes: ManageType[];
    offices: Office[];
    stores: Store[];
  }
}

/** The managers of the stores, in the order of the stores, followed by those of the warehouses. */
const contacts = '沈佳慧 潘萍 余嘉怡 蔡慧敏 薛思琪 姚玉兰 胡子轩 任佳慧 宋晨曦 徐雪 秦丽娜 黄子轩 沈静 陆晓雯'.split(' ');

tables({
  companies: () => [
    { id: company.east, code: 'GS01', name: '杭州沐禾服饰有限公司' },
    { id: company.west, code: 'GS02', name: '成都沐禾商贸有限公司' },
    { id: company.north, code: 'GS03', name: '北京沐禾时装有限公司' },
  ],

  regions: () => [
    { code: 'E', name: '华东区' },
    { code: 'W', name: '西南区' },
    { code: 'N', name: '华北区' },
    { code: 'C', name: '华中区' },
  ],

  cities: () => [
    { code: '0571', name: '杭州', regionCode: 'E' },
    { code: '021', name: '上海', regionCode: 'E' },
    { code: '025', name: '南京', regionCode: 'E' },
    { code: '0512', name: '苏州', regionCode: 'E' },
    { code: '0575', name: '', regionCode: 'E' },
    { code: '028', name: '成都', regionCode: 'W' },
    { code: '023', name: '重庆', regionCode: 'W' },
    { code: '010', name: '北京', regionCode: 'N' },
    { code: '027', name: '武汉', regionCode: 'C' },
  ],

  manageTypes: () => [
    { id: '1', name: '直营' },
    { id: '2', name: '联营' },
    { id: '3', name: '加盟' },
  ],

  offices: () => [
    { id: '31', name: '杭州办事处', companyId: company.east, address: '杭州市上城区庆春路118号', lng: 120.1739, lat: 30.2583 },
    { id: '32', name: '成都办事处', companyId: company.west, address: '成都市锦江区东大街99号', lng: 104.0827, lat: 30.6539 },
  ],

  stores: () =>
    rows.map(
      (
        [id, code, name, owner, regionCode, cityCode, manageTypeId, province, city, district, address, lng, lat, channelId],
        at,
      ) => ({
        id,
        code,
        name,
        kind: id < '190' ? 'store' : 'warehouse',
        companyId: company[owner],
        regionCode,
        cityCode,
        manageTypeId,
        // The larger stores sell every brand, the others all but one or two.
        brandIds: ['1', '2', '3', '4', '5', '6'].slice(0, at % 3 === 0 ? 6 : 6 - (at % 3)),
        contact: contacts[at]!,
        tel: at % 4 === 3 ? '' : `${cityCode}-8${String(7010233 + at * 1379)}`,
        mobile: `1390571${2010 + at * 37}`,
        supervisorMobile: '13805718800',
        province,
        city,
        district,
        address,
        lng,
        lat,
        channelId,
        sellingStoreIds: { '101': ['102'], '102': ['101'] }[id] ?? [],
        picture: `Department/${id}.svg`,
        favouriteOf: [],
        hasShop: id !== '107',
        requiredMemberFields: ['vip_mobile', 'vip_name', 'vip_birthday_year', 'vip_birthday_month', 'vip_birthday_day'],
        keepsChildren: id === '103',
        verifiesMobile: id === '102',
      }),
    ),
});
