import type { ScanView } from '../../../../../../device/contract';
import { $, codeIn, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, draw, number, queue, request, rowsOf, text } from 'kit';
import { takeKeys } from '../../../../shared/codeBox';
import { finish, giveUp, track } from '../../../../shared/changes';

const { params } = device.page;
const hHeight = Number(params.hHeight) || 0;

/** What was counted since the window opened, the newest first. */
const log: ServerRecord[] = [];
const scans = queue();
let view: ScanView | undefined;

const box = () => $<HTMLInputElement>('.ipt');
const setting = (kind: number) => $(`[tap="update"][val="${kind}"] output`);
const [perScan, shown] = [1, 3];

/** Counts single pieces by their codes. Each scan adds the set number of pieces to the count, or takes them out. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    takeKeys(box());
    device.events.on('pause', () => view?.pause());
    device.events.on('resume', () => view?.resume());
    page.onScannerBtnClick();
  },

  /** Opens the camera for a single code: one that stays before the camera must not count again and again. */
  onScannerBtnClick() {
    page.onCloseScanner();
    $('.scan-panel').removeClass('dn');
    const { x, y, width: w, height: h } = $('.scan-area')[0]!.getBoundingClientRect();
    view = device.scanner.watch({ rect: { x, y: y + hHeight, w, h } }, ({ code }) => {
      page.onCloseScanner();
      void page.doSearch(codeIn(code));
    });
  },

  onCloseScanner() {
    view?.close();
    view = undefined;
    $('.scan-panel').addClass('dn');
  },

  onTypeItemClick: (_record: unknown, item: HTMLElement): void =>
    void $(item).addClass('checked').siblings().removeClass('checked'),

  /** Counts the given code, or else the one in the box, exactly as it was typed. */
  async doSearch(code = String(box().val())) {
    if (!code) return;
    // The box is emptied for the next code, which may be the same again.
    box().val('');
    const pieces = setting(perScan).text();
    const num = $('.kinds .checked').attr('val') === '1' ? pieces : `-${pieces}`;
    const sent = { p0670_id: text(params, 'V_BILL_NO'), op_type: 0, depot_id: VekApi.getLoginUser().DEPARTID };
    const counting = scans.run(async () => {
      const result = await request('B584', { ...sent, clothing_id: code, num, iscom: 0 });
      // Without an answer the code may have counted, so the clerk is asked to check the bill and not to count it again.
      if (result.unanswered === true) giveUp(`没有收到答复，请在盘点单中核对【${code}】的数量`);
      else if (!result.success) giveUp(result.msg || '盘点失败');
      return result;
    });
    const { success, data } = await covered(track(counting));
    if (!success) return;
    log.unshift(...rowsOf(data).reverse());
    page.addClothing();
    void VekApiUI.showToast('操作成功');
  },

  addClothing() {
    if (!log.length) return;
    draw('.log', 'scan', log.slice(0, Number(setting(shown).text())), (scan, at) => {
      const pieces = number(scan, 'NUM');
      return {
        nth: log.length - at,
        name: text(scan, 'STYLE_NAME', 'CLOTHING_ID'),
        pieces: pieces < 0 ? pieces : `+${pieces}`,
        kind: pieces < 0 ? '取出' : '装入',
      };
    });
    $('.total').text(log.reduce((sum, scan) => sum + number(scan, 'NUM'), 0));
  },

  /** Asks for the number of a setting: one of the usual ones, or another. */
  async update(_record: unknown, row: HTMLElement) {
    const name = 'input-numberdialog';
    const answer = await VekApiUI.ask({
      url: 'html/UI/select_ui',
      name,
      eventName: `${name}_onGlobalEvent_Validation`,
      params: {
        textTitle: '请输入数值',
        textData: [10, 20, 50, 100, 150, 200].map((value) => ({ value })),
        valueName: 'value',
        valueTextName: 'value',
        textDefault: '',
        inputVal: '',
        modalOpacity: 0.5,
        inputPlaceholder: '请输入其他数值',
      },
    });
    if (!answer) return;
    const value = text(answer.value, 'value') || text(answer, 'inputVal');
    if (!/^\d*[1-9]\d*$/.test(value)) return void VekApiUI.showToast('请输入大于0的正整数');
    $(row).find('output').text(value);
    page.addClothing();
  },

  /**
   * The window's header calls this before the window closes, and waits until the last piece is saved: the bill then shows it too.
   * False: the window stays.
   */
  async onKeyBackCall() {
    page.onCloseScanner();
    const isSaved = await finish();
    VekApiUI.sendEvent('onRefreshInventory');
    return isSaved;
  },
});
