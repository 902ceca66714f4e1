import { definePage, VekApi, VekApiUI } from 'core';
import { type FilterGroup, filterPanel, request, rowsOf, text } from 'kit';
import { checks } from '../../_flow';

/** Whether the user has reset the filter. After that the server's default choice no longer applies. */
let isReset = false;

async function getFilters(): Promise<FilterGroup | undefined> {
  const { success, msg, data } = await request(() => VekApi.invoke(`${checks}.ListQueryFlowTypeService`));
  if (!success) return void VekApiUI.showToast(msg || '获取查询条件失败');
  const items = rowsOf(data).map((type) => ({
    name: text(type, 'TYPE_NAME'),
    value: text(type, 'TYPE_ID'),
    SELECTED: isReset ? '' : text(type, 'SELECTED'),
  }));
  return { code: 'typeId', name: '单据类型', multi: '1', items };
}

const panel = filterPanel(() => [getFilters], { fallsBack: true });
const { reset } = panel;

/** Lets the user choose the types of documents to list. */
export const page = definePage({
  reset() {
    reset();
    isReset = true;
    panel.reload(0);
  },
});
