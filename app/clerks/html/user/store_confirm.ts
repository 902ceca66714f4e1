import { definePage, html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';
import { me } from '../../_person';
import { outcomeOf, services } from '../../applications/_storeChange';
import { chosenTab, listApplications, openApplication, waiting } from '../../applications/_tabs';

/** 1 for applications that this store has to decide, 0 for those that it has made. */
const { type } = device.page.params;
const mayDecide = () => String(type) !== '0' && chosenTab() === waiting;

function markOf(application: ServerRecord): Markup | '' {
  if (chosenTab() !== waiting) return outcomeOf(application);
  return mayDecide() ? html`<i class="tag waiting">待确认</i>` : '';
}

export const page = definePage({
  ready: () =>
    listApplications({
      service: `${services}/page/query`,
      tabs: ['待确认', '已确认'],
      pageSize: 10,
      query: { depotId: me().DEPARTID, type },
      fields: (application) => ({
        note: text(application, 'REMARK') || '无',
        outcome: markOf(application),
      }),
    }),

  onClickDetail(application: ServerRecord) {
    const id = text(application, 'APL_ID', 'aplId', 'ID');
    if (mayDecide()) openApplication('store_apply_confirm', '调店申请确认', id);
    else openApplication('store_apply_detail', '调店申请详情', id);
  },
});
