import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { Header, list, type List, request, save, text } from 'kit';
import { router } from './_routes';

const service = 'mira-service-mobile/api/mobile/msgnotify';
const { USERID: user_id } = VekApi.getLoginUser();
let notices: List<ServerRecord>;

const ticks = () => $('.list .tick');
const ticked = () =>
  ticks()
    .filter('.checked')
    .closest('.row')
    .toArray()
    .map((row) => text($.data(row, 'record'), 'msg_id'));

function manage(isOn: boolean): void {
  $('.list').toggleClass('managed', isOn);
  $('.foot-bar').toggleClass('dn', !isOn);
  $('.tick').removeClass('checked');
  if (notices.records().length) Header.setButton({ rightBtnText: isOn ? '完成' : '管理' });
  else void VekApiUI.callFunction(device.page.window, '', 'setRightBtnEmpty');
}

/** The user's notices. A tap opens the page that a notice is about; several notices can be marked as read, or deleted. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    notices = list({
      service: `${service}/query`,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ user_id, pageIndex, pageSize }),
      fields: (notice) => ({
        name: text(notice, 'type_name', 'msg_title'),
        words: text(notice, 'msg_remark') || (text(notice, 'type_name') && text(notice, 'msg_title')),
        time: Vek.getFormatDateString(text(notice, 'create_date'), '1'),
        isUnread: text(notice, 'read_state') === '0',
        state: ticked().includes(text(notice, 'msg_id')) ? 'checked' : '',
      }),
      // The list may be read anew while the user is choosing notices.
      loaded: () => ($('.list').hasClass('managed') && notices.records().length ? page.showAll() : manage(false)),
    });
  },

  /** The header's buttons "管理" and "完成". */
  onRightBtnClick: ({ val }: { val?: string }) => manage(val === '管理'),

  tick(_notice: ServerRecord, mark: HTMLElement) {
    $(mark).toggleClass('checked');
    page.showAll();
  },

  tickAll() {
    ticks().toggleClass('checked', !$('.all').hasClass('checked'));
    page.showAll();
  },

  showAll: () => void $('.all').toggleClass('checked', ticks().length === ticks().filter('.checked').length),

  /** Marks only this notice as read, even if others are ticked. A failure isn't told, as it would lie over the page that opens. */
  async OnLicilci(notice: ServerRecord) {
    const marking = request(`${service}/read`, { msg_ids: text(notice, 'msg_id'), user_id });
    // Without `msg_title` the window's title is the name of the notice's kind, as in the row.
    void router.prcNotifyClick({ ...notice, msg_title: '' });
    if ((await marking).success) notices.refresh();
  },

  BiaoJi: () => page.change('read', ticked()),

  OnDel: () => page.change('delete', ticked()),

  async change(act: 'read' | 'delete', ids: string[]) {
    if (!ids.length) return void VekApiUI.showToast('请选择消息');
    const params = { msg_ids: ids.join(','), user_id };
    if (!(await save({ service: `${service}/${act}`, params, repeatable: true }))) return;
    manage(false);
    notices.refresh();
  },
});
