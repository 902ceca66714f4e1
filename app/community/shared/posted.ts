import { $, html } from 'core';
import type { Loaded, LookUp } from 'kit';

export interface FeedQuery {
  service: LookUp['service'];
  pageSize: number;
  query: (asked: { page: number; size: number; tab: string }) => object;
}

/** Offers who has posted nothing yet to begin, as the header's button does. For `loaded` of a list with the user's own posts. */
export function offerToPost({ list }: Pick<Loaded<unknown>, 'list'>): void {
  $(list)
    .children('.nodata')
    .append(html`<button type="button" class="btn soft" tap="onRightBtnClick">去发布</button>`);
}
