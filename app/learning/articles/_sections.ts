import type { RequestResult } from 'core';
import { request, rowsOf, text, worded } from 'kit';
import type { Place } from './_places';

/** Loads all sections of a section type, whatever the user may see. */
export async function askSections(type: unknown): Promise<RequestResult<Place[]>> {
  const service = worded('keloBrelService.service.fashion.QueryFashionDictNameListService', '加载筛选列表失败');
  const result = await request(service, { property_field: `SETCTION_ID${type}` });
  const sections = rowsOf(result.data).map((row) => ({ id: text(row, 'section_id'), name: text(row, 'section_name') }));
  return { ...result, data: sections };
}
