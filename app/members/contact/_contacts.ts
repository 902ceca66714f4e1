import { VekApi } from 'core';
import { text, rowsOf } from 'kit';

export const service = 'keloBrelService.vipMaintain';

/** The ways to reach a member, as records of contacts spell them. */
export const codes: Record<string, number> = { sms: 1, wx: 2, phone: 3 };

/** The purposes of prepared texts; an empty list when they can't be read. */
export async function templateTypes(): Promise<{ id: string; name: string }[]> {
  const types = await VekApi.invoke('MiraBrelService.service.background.QueryAppTypeListService', {
    property_table: 'VQ_MESSAGE_TEMPLATE',
    property_field: 'MSG_TYPE2',
  });
  return rowsOf(types).map((row) => ({ id: text(row, 'dict_id'), name: text(row, 'dict_name') }));
}
