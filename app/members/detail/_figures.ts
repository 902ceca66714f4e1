import { Dates, Lang, VekApi, type ServerRecord } from 'core';
import { text } from 'kit';

export interface Figure {
  /** The record's field that the figure shows. */
  field: string;
  name: string;
  value: string | number;
  unit?: string;
  /** The function of the page that a tap on the figure runs. */
  tap?: string;
}

type Format = (text: string) => Pick<Figure, 'value' | 'unit'>;

/** Large sums are shown in tens of thousands, such as "1.2万元". */
const toCM =
  (unit: string): Format =>
  (text) => {
    const value = VekApi.getFloatValue(text);
    if (value >= 10_000) return { value: VekApi.getFloatValue(value / 10_000, 1), unit: `万${unit}` };
    return { value: VekApi.getFloatValue(value, 1), unit: value ? unit : '' };
  };

const count: Format = (text) => ({ value: VekApi.getFloatValue(text) });
const rhythm: Format = (text) => ({ value: text || '-', unit: Number(text) > 0 ? '天/次' : '' });
/** A figure that the server hasn't told yet is shown as "-", not as 0. */
const ifKnown =
  (format: Format): Format =>
  (text) =>
    text ? format(text) : { value: '-' };

/** A field's day without its time; empty when it is no date. */
export function dayOf(record: ServerRecord, field: string): string {
  const date = VekApi.getDate(text(record, field));
  return date ? Dates.format(date, 'yyyy-MM-dd') : '';
}

export function figuresOf(member: ServerRecord): Figure[] {
  const figure = (field: string, name: string, format: Format, tap?: string): Figure => ({
    field,
    name,
    tap,
    ...format(text(member, field)),
  });
  return [
    figure('vip_retail_sums', '累计消费', toCM('元'), 'buyNum'),
    figure('kdj', '客单价', ifKnown(toCM('元')), 'buyNum'),
    figure('history_sale_num', '购买次数', count, 'buyNum'),
    figure('vip_lastbuy_date', '最近消费', () => ({ value: dayOf(member, 'vip_lastbuy_date') || '-' }), 'buyNum'),
    figure('vip_score', Lang.get('JI_FEN')!, toCM('分'), 'onScoreClick'),
    figure('total', Lang.get('YOU_HUI_QUAN')!, count, 'onCouponClick'),
    figure('average_rate', '回购周期', rhythm, 'buyNum'),
    figure('year_average_rate', '年回购周期', rhythm, 'buyNum'),
  ];
}
