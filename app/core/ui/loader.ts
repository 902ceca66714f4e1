import $ from 'jquery';
import { rootUrl } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { stamp } from './events';
import { escapeHtml } from './html';

const overlays = '[data-type="zy_toast_loading"]';
const textOf = (msg?: string | number) => (msg === 0 ? '0' : String(msg || ''));

/** The page's loading overlay. All requests share it, and it disappears when the last of them has ended. */
export const loader = {
  /** True shows the device's progress dialog in place of the overlay. */
  isCustom: false,
  isShow: false,
  /**
   * How many calls of `covered` keep the overlay up until their work ends. Such work may wait for the phone instead of
   * a request.
   */
  works: 0,
  id: null as string | null,
  tmpl:
    '<div id="${id}" data-type="zy_toast_loading" role="status">' +
    '<div><img src="${imgurl}" alt=""><div data-type="title">${title}</div></div></div>',

  show(msg?: string | number): void {
    const title = textOf(msg);
    loader.isShow = true;
    if (loader.isCustom) {
      globalThis.device?.dialogs.showProgress({ title: title || '努力加载中...', text: '请稍等片刻', modal: true });
    } else if (loader.id && document.getElementById(loader.id)) {
      loader.updateMsg(title);
      $(`#${loader.id}`).show();
    } else {
      loader.getHtml(title, (id, html) => {
        loader.id = id;
        $(document.body).append(html);
      });
    }
  },

  /** Hides the overlay after `time` milliseconds, unless the page still waits for a request or for other work. */
  hide(time?: number | string): void {
    const lower = () => {
      if (!VekApi.isDoneAllTask() || loader.works) return;
      loader.isShow = false;
      if (loader.isCustom) globalThis.device?.dialogs.hideProgress();
      else $(overlays).hide();
    };
    const delay = Vek.isNumber(time) ? Math.trunc(Number(time)) : 1000;
    if (delay > 0) setTimeout(lower, delay);
    else lower();
  },

  /** Hides the overlay while the work asks the user a question. The returned function shows it again after the answer. */
  giveWay(): () => void {
    let isAsked = loader.works > 0;
    if (isAsked) $(overlays).hide();
    return () => {
      if (isAsked && loader.works) loader.show();
      isAsked = false;
    };
  },

  updateMsg(msg?: string | number): void {
    $(overlays).find('[data-type="title"]').text(textOf(msg));
  },

  getHtml(msg?: string | number, call?: (id: string, html: string) => void): string {
    const id = `loader${stamp()}`;
    const fields: Record<string, string> = { id, imgurl: `${rootUrl}css/images/load.gif`, title: escapeHtml(textOf(msg)) };
    const html = loader.tmpl.replace(/\$\{(\w+)\}/g, (_, name) => fields[name]);
    call?.(id, html);
    return html;
  },
};
