import { $, basePage, changePage, html, VekApiUI } from 'core';
import { text } from 'kit';
import { natures, type page as listPage } from './list';

const page = basePage<typeof listPage>();

/** Here the tabs go by the type of the posts, and a row below them by their nature. */
changePage<typeof listPage>({
  async setFormTypes() {
    const entries = natures.map(
      ([name, val], at) => html`<div class="common-tab ${at === 0 && 'active'}" val="${val}" tap="">${name}</div>`,
    );
    $('.tabs').after(html`<div class="common-tabs natures" onCommonTabClick="refresh">${entries}</div>`);
    const button = html`<button type="button" class="post-add icon-add" tap="toAddFormPost" aria-label="发帖"></button>`;
    VekApiUI.setTouchMove($(String(button)).appendTo(document.body));
    const types = await page.getFormTypes();
    page.showPosts([['全部', ''], ...types.map((type): [string, string] => [text(type, 'TYPE_NAME'), text(type, 'id')])]);
  },

  chosen: (tab) => ({ forum_type: tab, nature_type: $('.natures > .active').attr('val') ?? '' }),
});
