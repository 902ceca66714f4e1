import { $, basePage, changePage, html, type ServerRecord, VekApiUI } from 'core';
import { onPull, text } from 'kit';
import { natures, type page as listPage } from './list';

const page = basePage<typeof listPage>();

const tabsOf = (types: ServerRecord[]) => [
  natures[0]!,
  ...types.map((type): [string, string] => [text(type, 'TYPE_NAME'), text(type, 'id')]),
];

/** Loads the posts anew, and the types too if they could not be loaded before. */
async function refresh(): Promise<void> {
  const types = $('.tabs .vektab').length > 1 ? [] : await page.getFormTypes();
  // The strip chooses its first tab, which loads the posts.
  if (types.length) page.showTabs(tabsOf(types));
  else page.refresh();
}

/** This edition has a tab for each type of post. The `natures` stand in a row below the tabs. */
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
