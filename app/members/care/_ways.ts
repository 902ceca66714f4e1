import { Vek } from 'core';

/** How a member was looked after, by the server's codes. A talk outside the store ("4") has no name. */
const names: Record<string, string> = { 1: '短信', 2: '微信', 3: '电话', 5: '到店' };
const icons: Record<string, string> = { 1: 'icon-sms', 2: 'icon-wechat', 3: 'icon-phone', 5: 'icon-store' };

/** The ways that a clerk can choose for a record of her own. */
export const ways = Object.entries(names).map(([code, name]) => ({ code, name }));
export const wayName = (code: string): string => names[code] ?? '';
export const wayIcon = (code: string): string => icons[code] ?? '';

/** The length of a call such as "1小时2分5秒"; empty when there is none. */
export function callLength(length: string): string {
  const seconds = Number(length);
  if (!(seconds > 0)) return '';
  const parts = { 小时: Math.floor(seconds / 3600), 分: Math.floor((seconds % 3600) / 60), 秒: Vek.getFloatValue(seconds % 60) };
  return Object.entries(parts)
    .map(([unit, count]) => (count > 0 ? `${count}${unit}` : ''))
    .join('');
}
