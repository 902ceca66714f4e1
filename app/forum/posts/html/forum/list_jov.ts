import { $, basePage, changePage, html, onPress } from 'core';
import { text } from 'kit';
import { natures, type page as listPage } from './list';

const page = basePage<typeof listPage>();

/** Keeps within the screen what a finger moves about. */
function makeMovable(element: HTMLElement): void {
  onPress(element, (start) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const within = (place: number, room: number) => `${Math.min(Math.max(place, 0), room)}px`;
    return {
      move(event) {
        element.style.left = within(left + event.clientX - start.clientX, innerWidth - width);
        element.style.top = within(top + event.clientY - start.clientY, innerHeight - height);
      },
    };
  });
}

/** Here the tabs go by the type of the posts, and a row below them by their nature. */
changePage<typeof listPage>({
  async setFormTypes() {
    const entries = natures.map(
      ([name, val], at) => html`<div class="common-tab ${at === 0 && 'active'}" val="${val}" tap="">${name}</div>`,
    );
    $('.tabs').after(html`<div class="common-tabs natures" onCommonTabClick="refresh">${entries}</div>`);
    const button = html`<button type="button" class="post-add icon-add" tap="toAddFormPost" aria-label="发帖"></button>`;
    makeMovable($(String(button)).appendTo(document.body)[0]!);
    const types = await page.getFormTypes();
    page.showPosts([['全部', ''], ...types.map((type): [string, string] => [text(type, 'TYPE_NAME'), text(type, 'id')])]);
  },

  chosen: (tab) => ({ forum_type: tab, nature_type: $('.natures > .active').attr('val') ?? '' }),
});
