import type { FrameReport } from '../../device/contract';
import { $, Brel, definePage, getTemplateHtml, noteImpatience, Vek, VekApi, VekApiUI } from 'core';
import { heedWindow, isSending } from 'kit';
import { buttons } from './header/_buttons';
import { header } from './header/_header';
import './header/_stores';
import { isOff, isWeb, pageOrExcuse } from './_params';
import { leaveEdges, onContentResize, placeOfContent } from './_window';

const { params, window: windowName } = device.page;

interface Template {
  file?: string;
  /** The name of the file in "html/templates" that is used if `file` doesn't exist. */
  name?: string;
  class?: string;
}

/** Draws a template into its place in the window, and returns it; undefined when there is none. */
async function draw(place: string, { file, class: tmpl = place, name = tmpl }: Template, record = {}) {
  const template = await VekApiUI.getTemplates({ file: file || `html/templates/${place}`, name, tmpl });
  const markup = getTemplateHtml(template?.tmpl ?? '', record);
  if (String(markup).trim()) $(`#${place}`).html(markup);
  return template;
}

const drawHeader = ({ title, head_file, head_class, head_name } = params) =>
  draw(
    'header',
    { file: head_file, class: head_class, name: head_name },
    { title, onKeyBack: 'onKeyBack', onRightBtn: 'onRightBtn' },
  );

/**
 * The hook that sets up each footer. A footer's script runs only once, but a window may change between footers and show
 * one again.
 */
const footerHooks = new Map<object, (() => void) | undefined>();

async function drawFooter(wanted: Template): Promise<void> {
  Brel.onFooterInit = undefined;
  const template = await draw('footer', wanted);
  if (!template?.tmpl?.trim()) return;
  if (!footerHooks.has(template)) footerHooks.set(template, Brel.onFooterInit);
  footerHooks.get(template)?.();
}

/** Whether the package lacks the requested page. Buttons that would call the page are then left out. */
const isExcused = !!params.content && pageOrExcuse(params.content) !== params.content;

let isContentShown = false;

/** The standard window for almost every page of the app: a header, the page in a frame, and a footer if the page needs one. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    const footer = { file: params.footer_file, class: params.footer_class, name: params.footer_name };
    const [hasHeader] = await Promise.all([drawHeader(), isExcused || drawFooter(footer)]);
    if (!hasHeader) {
      await VekApiUI.alert('初始化失败');
      device.windows.close();
      return;
    }
    leaveEdges();
    if (!isExcused) buttons.setRightBtn(params);
    Brel.onHeaderInit?.();
    if (isOff(params.keyBack)) $('.ui-eheader [data-type="left"] [data-type="btn"]').addClass('dn');
    VekApiUI.setKeyBack();
    heedWindow();
    // The overlay doesn't cover the footer's buttons, so a tap on one while a change is under way is noted here.
    document.addEventListener('click', (event) => isSending() && noteImpatience(event), true);
    if (params.content) page.openContent();
  },

  openContent() {
    const { content, _pageOption, keyBackCall: _asked, ...given } = params;
    const { x, y, w, h } = placeOfContent();
    device.windows.onFrameLoad('content', page.onContentLoad);
    VekApiUI.openPopover(pageOrExcuse(content), 'content', { ...given, hHeight: y }, x, y, w, h);
    onContentResize(page.resizeContentHeight);
    if (params.updateEvent) VekApiUI.addEventCallback(params.updateEvent, page.showDownload);
    if (isWeb(content)) page.initForWeb();
    // The page loads first, and is reported afterwards. The report always names the page by its place in the writable
    // copy, wherever the app runs from.
    const report = VekApiUI.fullAddress(params.function_html || content).replace(/^widget:\/\//, 'fs://widget/');
    const stop = device.windows.onFrameLoad('content', ({ kind }) => {
      if (kind !== 'end') return;
      stop();
      void VekApi.appMonitor(report);
    });
  },

  /** Whether the page has loaded. Only then it can refuse to close. */
  isContentShown: () => isContentShown,

  /** The header calls this before the window closes. */
  isSending,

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
    return drawFooter({ file, class: tmpl, name });
  },

  /** Gives a web page buttons to close and to share it. The web page may change the share button itself. */
  initForWeb() {
    const { hideCloseText, keyBack, showShare } = params;
    const close = hideCloseText === true || keyBack === false ? [] : [{ text: '关闭', isClose: '1' }];
    buttons.setRightBtn({ rightBtnIcon: close, showShare: !isOff(showShare) });
    VekApiUI.addEventCallback(`on${windowName}Share`, buttons.doShare);
    VekApiUI.addEventCallback(`on${windowName}ShowRightShareBtn`, buttons.onShowRightShare);
    VekApiUI.addEventCallback(`on${windowName}HideRightShareBtn`, buttons.onHideRightShare);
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
