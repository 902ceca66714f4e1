// The published articles of a section type, with a tab for each section. They come from the oldest services. The page needs
// `<div class="tabs"></div><div class="list"></div>`, and its style sheet imports `_row.css`.
import { definePage, type RequestResult, VekApiUI } from 'core';
import { list, request, rowsOf, text, worded } from 'kit';
import type { Place } from './_places';
import { storeId } from './_reader';
import { articleFields, openUnshared } from './_row';
import { drawTabs, whenKnown } from './_tabs';

const service = 'Vek.Mobile.API.dll/Vek.Mobile.API';

async function askSections(property_field: string): Promise<RequestResult<Place[]>> {
  const result = await request(worded(`${service}/Mobile_Output_NewSection`, '加载筛选列表失败'), { property_field });
  return { ...result, data: rowsOf(result.data).map((row) => ({ id: text(row, 'DICT_ID'), name: text(row, 'DICT_NAME') })) };
}

export function drawPublished(section_type: string): void {
  VekApiUI.initLayout();
  definePage({ onNewClick: openUnshared });
  const show = (sections: Place[]) => {
    drawTabs(sections);
    list({
      service: `${service}/Mobile_Output_FashionInfo`,
      row: 'article',
      pageSize: 15,
      query: ({ page, size: pagesize, tab: section_id }) => ({
        pageindex: page - 1,
        pagesize,
        department_id: storeId,
        section_type,
        new_status: '1',
        section_id,
      }),
      fields: articleFields,
    });
  };
  void whenKnown('.list', () => askSections(section_type), show, '暂无栏目数据');
}
