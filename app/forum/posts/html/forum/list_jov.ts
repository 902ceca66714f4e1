import { $, basePage, changePage, html, type ServerRecord, VekApiUI } from 'core';
import { onPull, text } from 'kit';
import { natures, type page as listPage } from './list';

const page = basePage<typeof listPage>();

const tabsOf = (types: ServerRecord[]) => [
  natures[0]!,
  ...types.map((type): [string, string] => [text(type, 'TYPE_NAME'), text(type, 'id')]),
];

/** Types that could not be read when the page was opened come with the next pull. */
async function refresh(): Promise<void> {
  const types = $('.tabs .vektab').length > 1 ? [] : await page.getFormTypes();
  // The strip chooses its first tab, and so brings the posts.
  if (types.length) page.showTabs(tabsOf(types));
  else page.refresh();
}

/** Here the tabs go by the type of the posts, and a row below them by their nature. */
changePage<typeof listPage>({
  async setFormTypes() {
    const entries = natures.map(
      ([name, val], at) => html`<div class="common-tab ${at === 0 && 'active'}" val="${val}" tap="">${name}</div>`,
    );
    const row = html`<div class="common-tabs periods natures" onCommonTabClick="refresh">${entries}</div>`;
    $('.tabs').after(html`<div class="common-date-types-con">${row}</div>`);
    const button = html`<button type="button" class="post-add icon-add" tap="toAddFormPost" aria-label="发帖"></button>`;
    VekApiUI.setTouchMove($(String(button)).appendTo(document.body));
    page.showPosts(tabsOf(await page.getFormTypes()));
    onPull(refresh);
  },

  chosen: (tab) => ({ forum_type: tab, nature_type: $('.natures > .active').attr('val') ?? '' }),
});
