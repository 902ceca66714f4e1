import { definePage, onLoginListener, VekApi, VekApiUI } from 'core';
import { changePhoto, showCard, showGold, showOwnPhoto } from '../../account/_myCard';
import { doRelog, logOut, offerOption, openOption, showVersion } from '../../account/_settings';
import { openFollowCode } from '../../shared/ownCard';

/** The user's own page: a tab of the main window, or a window of its own. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    onLoginListener();
    offerOption('app_download_qr', Boolean(VekApi.appConfig().appname));
    showVersion();
    // Other pages also change the photo, and not all of them send an event.
    setInterval(showOwnPhoto, 1000);
    VekApiUI.addEventCallback('backGole', showGold);
    await page.onUserlog();
  },

  async onUserlog() {
    offerOption('uploadAddress', await showCard());
  },

  changePhoto,
  openFollowCode,
  onOptionItem: (_: unknown, row: HTMLElement) => openOption(row),
  doRelog,
  exit: () => logOut(3000),

  /** The main window also shows the grade and the gold, so it is told to update them. */
  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
