import { getCommonNumber, getFormatNumberString, type ServerRecord, Vek } from 'core';
import { text } from 'kit';

/** The names for the competitors, and for the row with the user's own result, by the contest's `comp_obj_type`. */
const kinds: Record<string, { label: string; own: string }> = {
  0: { label: '导购', own: '自己' },
  1: { label: '店铺', own: '本店' },
  2: { label: '公司', own: '本司' },
};

export const kindOf = (contest: ServerRecord) => kinds[text(contest, 'comp_obj_type')] ?? { label: '', own: '' };

type Value = (value: string) => string | number;

const percent: Value = (value) => (['0', '0%'].includes(value) ? '-' : getCommonNumber(value, '%'));

export interface Measure {
  id: number;
  label: string;
  /** The server's code for the measure, which is also the field that holds its value. */
  code: string;
  write?: Value;
  /** Replaces the value by several columns: the fields of the row, and the columns' headings. */
  columns?: [field: string, name: string][];
}

const billColumn = (field: string): [string, string] => [field, '销售单号'];

const measures: Measure[] = [
  { id: 0, label: '销售额', code: 'sale_sum', write: getFormatNumberString },
  { id: 1, label: '连带率', code: 'ldl', write: (value) => Vek.getFloatValue(value) },
  { id: 2, label: '会销占比', code: 'vip_sale_rate', write: percent },
  { id: 3, label: '完成率', code: 'finish_rate', write: percent },
  { id: 4, label: '同比增长', code: 'tb_rate', write: percent },
  { id: 5, label: '最早单', code: 'zz_bill', columns: [billColumn('first_bill_id'), ['first_date', '销售时间']] },
  { id: 6, label: '最晚单', code: 'zw_bill', columns: [billColumn('last_bill_id'), ['last_date', '销售时间']] },
  { id: 7, label: '最高单', code: 'zg_bill', columns: [billColumn('high_bill_id'), ['high_sum', '销售额']] },
  { id: 8, label: '登录次数', code: 'zg_login', columns: [['login_sum', '登录次数']] },
];

/** The measures that a contest compares, always in the same order. */
export function measuresOf(contest: ServerRecord): Measure[] {
  const ids = text(contest, 'comp_type')
    .split(',')
    .flatMap((id) => (id.trim() ? Number(id) : []));
  return measures.filter(({ id }) => ids.includes(id));
}

export const columnsOf = ({ label, columns }: Measure): string[] => columns?.map(([, name]) => name) ?? [label];

/** The cells of a result, one for each column. */
export function valuesOf(result: ServerRecord, { code, write = String, columns }: Measure): string[] {
  const value = text(result, code);
  if (!columns) return [value ? String(write(value)) : '-'];
  const isKnown = value && text(result, columns[0]![0]);
  return columns.map(([field]) => (isKnown && text(result, field)) || '-');
}

/** The server may send an empty row, which belongs to nobody. */
export const isParticipant = (result: ServerRecord): boolean => Boolean(text(result, 'dealer_id', 'depot_id', 'clerk_id'));
