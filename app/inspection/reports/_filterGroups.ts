import { recordOf, Vek } from 'core';
import { type FilterGroup, request, rowsOf, text } from 'kit';

const names = { business_unit: '事业部：', manage_type: '经营类型：', area: '大区：' };

/** The groups of the reports' filter; undefined when the server doesn't answer them. */
export async function groupsFrom(service: string): Promise<FilterGroup[] | undefined> {
  const { success, data } = await request(service);
  if (!success) return undefined;
  return Object.entries(names).map(([code, name]) => ({
    code,
    name,
    multi: '1',
    items: rowsOf(Vek.getVal(recordOf(data), code, '1')).flatMap((one) =>
      text(one, 'name') ? { name: text(one, 'name'), value: text(one, 'code') } : [],
    ),
  }));
}
