import { tables } from '../../server/database';
import { clerkRole, managerRole } from '../../clerks/tables/people';

/** A setting of the company (`scopeId` ""), of a store or of a user. "{origin}" stands for the address of this server. */
interface Parameter {
  code: string;
  scopeId: string;
  value: string;
}

interface DictionaryEntry {
  /** The group, table and field of the dictionary, as in "1004 P0250 BILL_BACK_REASON". */
  list: string;
  code: string;
  name: string;
  parentCode: string;
}

/** A pay type that a store offers. */
export interface PayType {
  storeId: string;
  code: string;
  name: string;
  order: number;
  /** The uses that offer the pay type, and those that choose it at first: MAKEUP, MOBILE, PC, PRESALE, VIP_PURSE. */
  shownFor: string[];
  defaultFor: string[];
}

declare module '../../server/database' {
  interface Database {
    parameters: Parameter[];
    dictionary: DictionaryEntry[];
    payTypes: PayType[];
    /** The cashier's buttons that a store has switched off, for sales or for the entry of past sales. */
    cashierButtons: { storeId: string; code: string; shown: boolean; shownInMakeup: boolean }[];
  }
}

const parameters: Record<string, string> = {
  // Addresses: file server, app download, member shop, home page.
  '6001': '{origin}',
  '1069': '{origin}/update/down.php',
  '1070': '{origin}/shop',
  '1072': '',
  // Partners' systems of one edition: the retail cloud, the mall where staff spend their gold, contests, bad reviews.
  '1156': '{origin}/partners/signon',
  '1157': '{origin}/goldmall',
  '1165': '{origin}/partners/contests',
  '1170': '{origin}/partners/reviews',
  // Password strength 0 to 3 and least length; roles of managers and clerks; title and notice section.
  '1088': '0',
  '1098': '6',
  '1094': managerRole,
  '1095': clerkRole,
  '1160': '1',
  '1161': '',
  '1159': '6042',
  // Rounding, decimals, typed quantities, largest quantity, locked prices.
  '5012': '0',
  '5013': '2',
  '1001': '0',
  '5105': '99',
  '5034': '0',
  // Cashier: whom a sale is credited to, reasons, switches, gifts, returns.
  '5066': '0',
  '5073': '1',
  '5080': '0',
  '5074': '1',
  '5036': '0',
  '5075': '0',
  // Cashier: what must be given, what is offered.
  '5083': '0',
  '5092': '0',
  '5141': '0',
  '5115': '0',
  '5116': '0',
  '5152': '1',
  '5096': '0',
  '5143': '1',
  '5145': '1',
  // Birthday offer, checks of stored-value card and wallet.
  '1101': '0',
  '1117': '0',
  '5157': '0',
  // Warehouse stock, typed codes, returns, years of sales.
  '5065': '1',
  '5068': '1',
  '1082': '0',
  '5119': '0',
  '6008': '2',
};

const dictionary: Record<string, string> = {
  '1004 P0250 BILL_BACK_REASON': '尺码不合适 颜色不喜欢 质量问题 活动折扣 员工内购 其他',
  '1004 P0250 BILL_SELLTYPE': '自然进店 会员邀约 社群 直播 商场活动',
  '1004 P0980 BRAND_ID': '风禾里 素也 南木 原序 初見',
  '1015 P1060 REMARK': '活动赠送 售后补偿 生日礼金 其他',
  '1014 D0210 VIP_IMPORTANT_DAY': '结婚纪念日 孩子生日 父母生日 入职纪念日',
  '1015 D0210 JOB': '教师 医护人员 公务员 企业管理 职员 自由职业 学生 退休 其他',
  '1015 D0210 ACADEMIC': '高中及以下 大专 本科 硕士 博士',
  '1015 D0210 MEMORIALDAY': '结婚纪念日 恋爱纪念日 孩子生日',
  '1015 D0210 FIRSTCONTACT_TYPE': '电话 微信 短信',
  '1015 D0210 FIRSTCONTACT_DATE': '工作日 周末 节假日',
  '1015 D0210 FIRSTCONTACT_TIME': '上午 中午 下午 晚上',
  '1015 D0210 LIKE': '旅行 阅读 瑜伽 跑步 烘焙 摄影 电影 花艺',
  '1015 D0210 LIKEBRAND': '风禾里 素也 南木 原序',
  '1015 D0210 DESIRED': '新品通知 搭配建议 优惠活动 会员沙龙',
  '1015 D0210 PRICEFOCUS': '不敏感 一般 敏感',
  '1015 D0210 INTERACT': '乐于交流 偶尔交流 不喜欢打扰',
  'VQ_MESSAGE_TEMPLATE MSG_TYPE2': '生日祝福 新品到店 活动邀约 售后回访 节日问候',
};

/** The details to choose from for the first reasons of a discount or a return. */
const reasonDetails: Record<string, string> = {
  '1': '偏大 偏小 袖长不合适',
  '2': '与图片有色差 显黑',
  '3': '脱线 起球 掉色 污渍',
};

const entries = (list: string, names: string, parentCode = ''): DictionaryEntry[] =>
  names.split(' ').map((name, at) => ({ list, code: `${parentCode}${at + 1}`, name, parentCode }));

const everywhere = ['MOBILE', 'PC', 'MAKEUP', 'PRESALE', 'VIP_PURSE'];

const payTypes: [code: string, name: string, shownFor: string[], defaultFor: string[]][] = [
  ['WXPAY', '微信支付', everywhere, ['MOBILE', 'PRESALE', 'VIP_PURSE']],
  ['ALIPAY', '支付宝', everywhere, []],
  ['CASH', '现金', ['MOBILE', 'PC', 'MAKEUP', 'VIP_PURSE'], ['PC', 'MAKEUP']],
  ['BANKCARD', '银行卡', ['MOBILE', 'PC', 'MAKEUP', 'VIP_PURSE'], []],
  ['VIPPURSE', '会员钱包', ['MOBILE', 'PC', 'PRESALE'], []],
  ['CASHCARD', '储值卡', ['MOBILE', 'PC', 'PRESALE'], []],
  ['SCORE', '积分抵现', ['MOBILE', 'PC'], []],
  ['COUPON1', '优惠券', ['MOBILE', 'PC', 'PRESALE'], []],
  ['COUPON2', '抵值券', ['MOBILE', 'PC', 'PRESALE'], []],
];

tables({
  parameters: () => Object.entries(parameters).map(([code, value]) => ({ code, scopeId: '', value })),

  dictionary: () => [
    ...Object.entries(dictionary).flatMap(([list, names]) => entries(list, names)),
    ...Object.entries(reasonDetails).flatMap(([parent, names]) => entries('1004 P0250 BILL_BACK_REASON', names, parent)),
  ],

  payTypes: (db) =>
    db.stores.flatMap(({ id: storeId }) =>
      payTypes.map(([code, name, shownFor, defaultFor], at) => ({ storeId, code, name, order: at + 1, shownFor, defaultFor })),
    ),

  cashierButtons: () => [],
});
