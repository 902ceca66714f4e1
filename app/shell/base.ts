import type { FrameReport } from '../../device/contract';
import { $, Brel, definePage, getTemplateHtml, Vek, VekApi, VekApiUI } from 'core';
import { leaveEdges } from './_edges';
import { header } from './_header';
import { isOff, isWeb, pageOrExcuse } from './_params';

const { params, window: windowName } = device.page;

interface Template {
  file?: string;
  /** Names the file in "html/templates" when the first is missing. */
  name?: string;
  class?: string;
}

/** Draws a template into its place in the window. False when there is none. */
async function draw(place: string, { file, class: tmpl = place, name = tmpl }: Template, record = {}): Promise<boolean> {
  const template = await VekApiUI.getTemplates({ file: file || `html/templates/${place}`, name, tmpl });
  const markup = getTemplateHtml(template?.tmpl ?? '', record).trim();
  if (markup) $(`#${place}`).html(markup);
  return !!template;
}

const drawHeader = ({ title, head_file, head_class, head_name } = params): Promise<boolean> =>
  draw('header', { file: head_file, class: head_class, name: head_name }, { title, onKeyBack: 'onKeyBack', onRightBtn: 'onRightBtn' });

const drawFooter = ({ footer_file, footer_class, footer_name } = params): Promise<boolean> =>
  draw('footer', { file: footer_file, class: footer_class, name: footer_name });

/** Between header and footer. */
function placeOfContent() {
  const { offsetWidth: w, offsetHeight: h } = $('#content')[0];
  return { x: (window.innerWidth - w) / 2, y: $('#header')[0].offsetHeight, w, h };
}

let isContentShown = false;

/** The window in which the app shows almost every page: a header, the page in a frame, and a footer where one is asked for. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    const [hasHeader] = await Promise.all([drawHeader(), drawFooter()]);
    if (!hasHeader) {
      await VekApiUI.alert('初始化失败');
      device.windows.close();
      return;
    }
    leaveEdges();
    header.setRightBtn(params);
    Brel.onHeaderInit?.();
    Brel.onFooterInit?.();
    if (isOff(params.keyBack)) $('.ui-eheader [data-type="left"] [data-type="btn"]').addClass('dn');
    VekApiUI.setKeyBack();
    if (params.closeWin) setTimeout(() => device.windows.close(params.closeWin), 1000);
    if (params.content) page.openContent();
  },

  openContent() {
    const { content, _pageOption, keyBackCall: _asked, ...given } = params;
    const { x, y, w, h } = placeOfContent();
    device.windows.onFrameLoad('content', page.onContentLoad);
    VekApiUI.openPopover(pageOrExcuse(content), 'content', { ...given, hHeight: y }, x, y, w, h);
    new ResizeObserver(page.resizeContentHeight).observe($('#content')[0]);
    if (params.updateEvent) VekApiUI.addEventCallback(params.updateEvent, page.showDownload);
    if (isWeb(content)) page.initForWeb();
    // Reports name pages by their place in the writable copy, wherever the app runs from.
    void VekApi.appMonitor(VekApiUI.fullAddress(params.function_html || content).replace(/^widget:\/\//, 'fs://widget/'));
  },

  /** Whether there is a page that could object to being closed. */
  isContentShown: () => isContentShown,

  onContentLoad({ kind, value, error }: FrameReport) {
    if (kind === 'end') isContentShown = !error;
    if (kind === 'title' && isWeb(params.content)) header.changeTitle(params.fixedTitle || String(value));
  },

  resizeContentHeight() {
    device.windows.setFrame('content', { rect: placeOfContent() });
  },

  loadFootFile(wanted: string | Record<string, string>) {
    const op = Vek.getJson(wanted);
    const [file, tmpl, name] = ['file', 'class', 'name'].map((key) => Vek.getVal(op, key, '1') || undefined);
    return draw('footer', { file, class: tmpl, name }).then(() => Brel.onFooterInit?.());
  },

  /** A web page comes with buttons to leave it and to share it, and may change the latter itself. */
  initForWeb() {
    const { hideCloseText, keyBack, showShare } = params;
    const close = hideCloseText === true || keyBack === false ? [] : [{ text: '关闭', isClose: '1' }];
    header.setRightBtn({ rightBtnIcon: close, showShare: !isOff(showShare) });
    VekApiUI.addEventCallback(`on${windowName}Share`, header.doShare);
    VekApiUI.addEventCallback(`on${windowName}ShowRightShareBtn`, header.onShowRightShare);
    VekApiUI.addEventCallback(`on${windowName}HideRightShareBtn`, header.onHideRightShare);
  },

  showDownload(report?: { success?: boolean; percent?: number; err?: string }) {
    if (report?.success !== true) {
      device.dialogs.hideProgress();
      void VekApiUI.showToast(report?.err || '下载更新文件失败');
      return;
    }
    const percent = Vek.getFloatValue(report.percent);
    device.dialogs.showProgress({ title: '已下载更新文件', text: `${percent}%`, modal: false });
    if (percent >= 100) setTimeout(device.dialogs.hideProgress, 200);
  },
});
