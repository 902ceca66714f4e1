/*
 * Offers a searchable list of stores and answers the window that opened it with the one tapped.
 * The sending store is the one in the parameters, or else the user's own.
 */
import { $, definePage, type ServerRecord, VekApi } from 'core';
import { list, PopUp, text } from 'kit';

const { get_department_id, depot_id, searchstr = '' } = device.page.params;

/** The stores that may get goods from this one. */
export const page = definePage({
  ready() {
    PopUp.open();
    $('.ipt').val(searchstr).trigger('input');
    list({
      service: 'BABC',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search, start, end }) => ({
        pageIndex,
        pageSize,
        searchstr: search,
        depot_id: depot_id || VekApi.getLoginUser().DEPARTID,
        setbrand_same: '1',
        start,
        end,
      }),
      // Puts the code before the name unless it is there already: SH01 and 'North' give
      // '[SH01]North', while '[SH01]North' stays. The store chosen earlier is marked active.
      fields(store) {
        const [name, code] = [text(store, 'department_name'), text(store, 'department_user_id')];
        return {
          department_name: code && !name.startsWith(`[${code}]`) ? `[${code}]${name}` : name,
          state: get_department_id && text(store, 'department_id') === String(get_department_id) ? 'active' : '',
        };
      },
    });
  },

  onItemSelect: (store: ServerRecord) => PopUp.answer(store),
  close: PopUp.close,
  leave: PopUp.leave,
});
