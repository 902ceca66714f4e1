import { isValidMobile, type ServerRecord, VekApi, Dates } from 'core';
import { text } from 'kit';
import {
  dateEditor,
  dictionaryEditor,
  type Field,
  type FieldValue,
  itself,
  listEditor,
  loadItems,
  textEditor,
} from '../shared/fieldRows';

const nations = (
  '汉族 壮族 满族 回族 苗族 维吾尔族 土家族 彝族 蒙古族 藏族 布依族 侗族 瑶族 朝鲜族 白族 哈尼族 哈萨克族 黎族 傣族 畲族 ' +
  '僳僳族 仡佬族 东乡族 拉祜族 水族 佤族 纳西族 羌族 土族 仫佬族 锡伯族 柯尔克孜族 达斡尔族 景颇族 毛南族 撒拉族 布朗族 塔吉克族 ' +
  '阿昌族 普米族 鄂温克族 怒族 京族 基诺族 德昂族 保安族 俄罗斯族 裕固族 乌孜别克族 门巴族 鄂伦春族 独龙族 塔塔尔族 赫哲族 高山族 ' +
  '珞巴族 其他'
).split(' ');

const marriages = ['已婚已育', '已婚未育', '未婚', '其他'].map((shown, at) => ({ value: String(at + 1), shown }));
const sexes = ['保密', '男', '女'].map((shown, at) => ({ value: String(at), shown }));

/** Finds an entry by its code or by its text, because a record may have either. */
const entryOf = (entries: FieldValue[], named: string): FieldValue =>
  entries.find(({ value, shown }) => value === named || shown === named) ?? itself(named);

export const sexOf = (named: string): FieldValue => entryOf(sexes, named);

let cities: FieldValue[] = [];

/** The server stores a city's name, not a code. */
async function loadCities(): Promise<FieldValue[]> {
  const service = 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipCityList';
  if (!cities.length) cities = (await loadItems(service, {}, '获取城市列表失败')).map(({ shown }) => itself(shown));
  return cities;
}

const required = (fault: string) => textEditor({ faultOf: (typed) => (typed ? '' : fault) });

function faultOfMobile(mobile: string): string {
  if (!mobile) return '手机号码不能为空';
  return isValidMobile(mobile) ? '' : '手机号码格式不对';
}

/** A member's own facts, in the order of the screen. */
export const memberFields: Field[] = [
  { name: 'vip_name', label: '姓名', editor: required('姓名不能为空') },
  { name: 'vip_birth_date', label: '生日', editor: dateEditor },
  { name: 'vip_mobile', label: '手机号', editor: textEditor({ faultOf: faultOfMobile }) },
  { name: 'vip_idcode', label: '证件号', editor: required('证件号不能为空') },
  { name: 'vip_nation', label: '民族', editor: listEditor(nations.map(itself)) },
  { name: 'vip_marriagefert', label: '婚育', editor: listEditor(marriages) },
  { name: 'vip_academic', label: '学历', editor: dictionaryEditor('ACADEMIC') },
  { name: 'vip_job', label: '职业', editor: dictionaryEditor('JOB') },
  { name: 'vip_memorialday', label: '重要纪念日', editor: dictionaryEditor('MEMORIALDAY') },
  { name: 'vip_residentcity', label: '居住城市', editor: listEditor(loadCities) },
  { name: 'vip_address', label: '地址', editor: textEditor({ rows: 3 }) },
  { name: 'vip_firstcontact_type', label: '首次联系方式', editor: dictionaryEditor('FIRSTCONTACT_TYPE') },
  { name: 'vip_firstcontact_date', label: '首次联系日期', editor: dictionaryEditor('FIRSTCONTACT_DATE') },
  { name: 'vip_firstcontact_time', label: '首次联系时间', editor: dictionaryEditor('FIRSTCONTACT_TIME') },
  { name: 'vip_openid', label: '微信绑定' },
  { name: 'vip_online_id', label: '线上绑定' },
  { name: 'vip_issue_date', label: '发卡日期' },
];

/** The name of a field in the server's record, which may differ from the name of its row. */
export const recordName = (name: string): string => (name === 'vip_birth_date' ? 'birthing' : name);

function birthdayOf(member: ServerRecord): string {
  const parts = ['year', 'month', 'day'].map((part) => text(member, `vip_birthday_${part}`));
  return parts.every(Number) ? parts.map((part) => part.padStart(2, '0')).join('.') : '';
}

const readers: Record<string, (value: string, member: ServerRecord) => FieldValue> = {
  vip_birth_date: (_, member) => itself(birthdayOf(member)),
  vip_openid: (value) => itself(value || '未绑定'),
  vip_online_id: (value) => itself(value || '未绑定'),
  vip_sex: sexOf,
  vip_marriagefert: (value) => entryOf(marriages, value),
  vip_residentcity: (value, member) => itself(text(member, 'VIP_RESIDENTCITY_NAME') || value),
  vip_issue_date(value) {
    const date = VekApi.getDate(value);
    return itself(date ? Dates.format(date, 'yyyy.MM.dd') : '');
  },
};

/**
 * The value and the text of a record's field. If the text stands for a code, the code is in a second field, with "_code" at the
 * end of its name.
 */
export function valueOf(record: ServerRecord, name: string): FieldValue {
  const shown = text(record, name);
  return readers[name]?.(shown, record) ?? { value: text(record, `${name}_code`) || shown, shown };
}
