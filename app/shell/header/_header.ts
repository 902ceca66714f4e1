import { definePage, Vek, VekApiUI } from 'core';
import { isOff, isOn, isWeb } from '../_params';
import { onTitleDoubleTap, showSubTitle, showTitle } from '../_title';
import { callContent } from '../html/templates/_content';

const { params, window: windowName } = device.page;

/** The header's title and its way back. An edition may change any of its functions in "html/templates/header_tkw.ts". */
export const header = definePage({
  changeTitle(title: string) {
    if (title) showTitle(title);
  },

  /** A page that also serves as a tab of the main window names its frame first. */
  changeSubTitle: (...texts: string[]) => showSubTitle(texts.at(-1)),

  /** The back key and the back button: the window closes unless its parameters or its content page object. */
  async onKeyBack() {
    if (windowName === 'login' && !isOn(params.relog)) return VekApiUI.exit();
    if (isOff(params.keyBack)) return;
    if (isOff(params.keyBackCall)) return device.windows.close();
    const functions: Record<string, any> = header;
    if (await functions.isSending?.()) return void VekApiUI.showToast('正在提交，请稍候');
    if (Vek.callFunction(functions.onKeyBackCall) === false) return;
    if (params.keyBackEventName) VekApiUI.sendEvent(params.keyBackEventName);
    if (params.onKeyBackFString) Vek.callFunction(functions[params.onKeyBackFString]);
    if (isWeb(params.content)) return header.doHistoryBack();
    // A page that never came up can't object.
    if (functions.isContentShown?.() === false || (await callContent('onKeyBackCall')) !== false) device.windows.close();
  },

  async doHistoryBack() {
    if (!(await device.windows.frameBack('content'))) device.windows.close();
  },

  exit: () => VekApiUI.exit(),
});

onTitleDoubleTap(() => 'content');
