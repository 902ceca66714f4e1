import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, save, text, worded } from 'kit';
import { isUnderWay, lastVisitText, openGroups, openLog, services, State, user_id } from '../../_visit';

let stores: List<ServerRecord>;

function filter(key: string): void {
  const isWanted = (store: ServerRecord) => ['department_id', 'department_name'].some((name) => text(store, name).includes(key));
  const records = stores.records();
  $('.list .row').each((at, row) => void row.classList.toggle('dn', !isWanted(records[at]!)));
  $('.none').toggleClass('dn', !records.length || records.some(isWanted));
}

/** All stores of an inspector. Here she marks where a visit begins and where it ends. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    stores = list({
      service: worded(`${services}.VqQueryUserDepotService`, '获取店铺列表失败'),
      query: { user_id, pageindex: 1, pagesize: 1000 },
      fields: (store) => ({
        isUnderWay: isUnderWay(store),
        lastCkDepotDate: lastVisitText(text(store, 'lastCkDepotDate')),
      }),
      loaded: () => page.doSearch(),
    });
  },

  /** Called when a visit has begun or ended on another page. */
  loadDepots: () => stores.reload(),

  /** Searches only the stores on the page, without asking the server. */
  doSearch(key?: string) {
    const box = $<HTMLInputElement>('.ipt');
    const wanted = (typeof key === 'string' ? key : String(box.val())).trim();
    if (wanted !== box.val()) box.val(wanted).trigger('input');
    filter(wanted);
  },

  async openStore(store: ServerRecord) {
    if (!isUnderWay(store)) return openLog(store);
    const question = { title: '', text: '该店铺正在巡店中，是否继续巡店？', buttons: ['结束巡店', '继续巡店'] };
    const answer = await device.dialogs.confirm(question);
    if (answer === 1) await page.endVisit(store);
    if (answer === 2) openGroups(store);
  },

  async endVisit(store: ServerRecord) {
    const ended = await save({
      service: `${services}.VqStopCkDepotService`,
      params: { depot_id: text(store, 'department_id') },
      failed: '结束巡店失败',
      repeatable: true,
    });
    if (!ended) return;
    page.loadDepots();
    openLog({ ...store, state: State.none });
  },
});
