import { $, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { isPresale } from '../_mode';
import { chooseRow } from '../_questions';
import { callByCode } from '../_sale';

/** Province, city and district. */
export const levels = [
  { field: 'department_province', label: '行政省', service: 'BBZV' },
  { field: 'department_town', label: '行政市', service: 'BBZW' },
  { field: 'department_district', label: '行政区', service: 'BBZX' },
];
const district = 2;

/** The chosen areas. Only one that was chosen from its list has an id, which the list of the next level needs. */
let areas: { name: string; id?: string }[] = [];
let hasDistricts = true;

export const areaName = (level: number): string => areas[level]?.name ?? '';
export const isAreaNeeded = (level: number): boolean => level !== district || hasDistricts;
/** The names of the chosen areas, with which a sale's detailed address begins. */
export const areaNames = (): string => levels.map((_, level) => areaName(level)).join('');

function show(): void {
  for (const [level, { field }] of levels.entries()) $(`#${field}`).text(areaName(level));
}

export function setAreas(names: string[]): void {
  areas = names.map((name) => ({ name }));
  hasDistricts = true;
  show();
}

/**
 * Lets the clerk choose an area. In a sale the next list follows at once, and after the last one the detailed address begins with
 * the chosen names.
 */
export async function chooseArea(level: number): Promise<void> {
  const parent_id = level ? areas[level - 1]?.id : '';
  if (parent_id === undefined) {
    await VekApiUI.showToast(`请先选择${levels[level - 1].label}`, 1000);
    return chooseArea(level - 1);
  }
  VekApiUI.loader.show();
  const { success, msg, data } = await callByCode(levels[level].service, { parent_id });
  const nameOf = (area: unknown) => text(area, 'AREA_NAME');
  const rows = rowsOf(data).sort((a, b) => (nameOf(a) < nameOf(b) ? -1 : 1));
  const isEmpty = success && !rows.length && !isPresale;
  if (level === district) hasDistricts = !isEmpty;
  if (isEmpty) return;
  if (!rows.length) return void VekApiUI.showToast(msg || '获取数据失败或尚未设置档案');

  const chosen = await chooseRow(`请选择${levels[level].label}`, rows, ['S0400_ID', 'AREA_NAME'], areas[level]?.id ?? '');
  if (!chosen) return;
  areas = [...areas.slice(0, level), chosen];
  hasDistricts = true;
  show();
  if (isPresale) return;
  $('#department_add').val(level === district ? areaNames() : '');
  if (level < district) await chooseArea(level + 1);
}
