import { Brel, changePage, rowsOf, type ServerRecord, VekApiUI } from 'core';
import { covered, request, text } from 'kit';
import { byCompany } from '../../_common';
import type { page } from './new_report_analysis';

/** The options of a choice, made of the entries that have both an id and a name. */
const valuesOf = (entries: ServerRecord[], id: string, name: string) =>
  entries.flatMap((entry) => {
    const [value, shown] = [text(entry, id), text(entry, name)];
    return value && shown ? { value, name: shown } : [];
  });

/** Asks for the whole result, because the rows alone don't tell a failure from an empty list. */
const askTypes = () => request(() => new Promise((done) => void Brel.getDepotManageType((_rows, result) => done(result))));

changePage<typeof page>({
  service: byCompany,

  ofCompany: (dealer_id) => ({ dealer_id }),

  async askFilter(filters) {
    const [types, companies] = await covered(Promise.all([askTypes(), Brel.getDepotCompany({ is_page: '0' })]));
    const failed = [types, companies].find(({ success }) => !success);
    if (failed) return void VekApiUI.showToast(failed.msg || '获取筛选条件失败');
    return Brel.chooseRightSlideFilters({
      filterName: 'colligationHistoryFilter',
      expandAll: '1',
      selectFilters: { ...filters },
      items: [
        { code: 'manage_type', name: '经营类型', multi: '1', items: valuesOf(rowsOf(types), 'manage_typeId', 'manage_name') },
        { code: 'dealer_id', name: '零售公司', multi: '1', items: valuesOf(rowsOf(companies), 'dealer_id', 'dealer_name') },
      ],
    });
  },
});
