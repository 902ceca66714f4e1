import { definePage, Vek, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { isOff, isOn, isWeb } from '../_params';
import { onTitleDoubleTap, showSubTitle, showTitle } from '../_title';
import { callContent } from '../html/templates/_content';

const { params, window: windowName } = device.page;

/** The header's title and back button. An edition can replace any of these functions in "html/templates/header_tkw.ts". */
export const header = definePage({
  changeTitle(title: string) {
    if (title) showTitle(title);
  },

  /**
   * The subtitle is the last argument: a page that also serves as a tab of the main window passes the name of its frame
   * first.
   */
  changeSubTitle: (...texts: string[]) => showSubTitle(texts.at(-1)),

  /**
   * Called by the back key and the back button. The window closes unless its parameters or its content page prevent that. A page
   * that has to wait or ask first does so only once, however impatient the user is.
   */
  onKeyBack: oneAtATime(async (): Promise<void> => {
    if (windowName === 'login' && !isOn(params.relog)) return VekApiUI.exit();
    if (isOff(params.keyBack)) return;
    if (isOff(params.keyBackCall)) return device.windows.close();
    const functions: Record<string, any> = header;
    if (await functions.isSending?.()) return void VekApiUI.showToast('正在提交，请稍候');
    if (Vek.callFunction(functions.onKeyBackCall) === false) return;
    if (params.keyBackEventName) VekApiUI.sendEvent(params.keyBackEventName);
    if (params.onKeyBackFString) Vek.callFunction(functions[params.onKeyBackFString]);
    if (isWeb(params.content)) return header.doHistoryBack();
    // A page that never loaded can't prevent the window from closing.
    if (functions.isContentShown?.() === false || (await callContent('onKeyBackCall')) !== false) device.windows.close();
  }),

  async doHistoryBack() {
    if (!(await device.windows.frameBack('content'))) device.windows.close();
  },

  exit: () => VekApiUI.exit(),
});

onTitleDoubleTap(() => 'content');
