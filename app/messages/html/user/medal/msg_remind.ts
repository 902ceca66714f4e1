import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { Header, list, type List, save, text } from 'kit';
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

/** What the message centre has for the user. A tap opens the matter; several can be marked read, or deleted. */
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
      // The list may be read anew while the person is choosing.
      loaded: () => ($('.list').hasClass('managed') && notices.records().length ? page.showAll() : manage(false)),
    });
  },

  /** "管理" and "完成" in the header. */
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

  /** A tap is about this notice alone, whatever is ticked. */
  OnLicilci(notice: ServerRecord) {
    void page.BiaoJi([text(notice, 'msg_id')], true);
    // The window is named after the notice's kind, as the row is.
    void router.prcNotifyClick({ ...notice, msg_title: '' });
  },

  readTicked: () => page.BiaoJi(ticked()),

  /** Quiet: who reads one notice after the other needn't wait until the server has noted it. */
  BiaoJi: (ids: string[], quiet = false) => page.change('read', ids, quiet),

  OnDel: () => page.change('delete', ticked()),

  async change(act: 'read' | 'delete', ids: string[], quiet = false) {
    if (!ids.length) return void VekApiUI.showToast('请选择消息');
    const params = { msg_ids: ids.join(','), user_id };
    if (!(await save({ service: `${service}/${act}`, params, repeatable: true, quiet }))) return;
    if (!quiet) manage(false);
    notices.refresh();
  },
});
