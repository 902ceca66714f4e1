import { $, html, type RequestResult, type ServerRecord } from 'core';
import { type Loaded, type LookUp, request, rowsOf } from 'kit';

/** A service with what it is sent. */
export type Asked = Pick<LookUp, 'service' | 'params'>;

/**
 * Finds out whether a post has arrived, among the user's own newest ones: no other has a photo that was uploaded for it. Takes
 * the photo's address, and how those posts are asked for.
 */
export const postWith = (photo: string, own: Asked): LookUp => ({
  ...own,
  found: ({ data }) => JSON.stringify(rowsOf(data)).includes(photo),
});

export interface FeedQuery {
  service: LookUp['service'];
  pageSize: number;
  query: (asked: { page: number; size: number; tab: string }) => object;
}

/** Where a post stands in a feed. A window that is handed the post can ask for it there. */
export interface Place {
  service: LookUp['service'];
  /** What the feed asks for: the post's own page, then those to which newer posts or its success may have moved it. */
  pages: object[];
}

/** `nth` is the post's place in the list, from 0. */
export function placeOf(nth: number, { service, pageSize: size, query }: FeedQuery): Place {
  const page = Math.floor(Math.max(nth, 0) / size) + 1;
  const tab = $('.vektab.active').attr('val') ?? '';
  const near = [page, page + 1, page - 1].filter((one) => one > 0);
  return { service, pages: near.map((one) => query({ page: one, size, tab })) };
}

/** Asks for a post as the server has it now: its record is the data. There is none where the post has gone. */
export async function readPost(
  { service, pages: [params, ...others] }: Place,
  isIt: (post: ServerRecord) => boolean,
): Promise<RequestResult> {
  const result = await request(service, params);
  const data = rowsOf(result.data).find(isIt);
  const isOver = data || !result.success || !others.length;
  return isOver ? { ...result, data } : readPost({ service, pages: others }, isIt);
}

/** Offers who has posted nothing yet to begin, as the header's button does. For `loaded` of a list with the user's own posts. */
export function offerToPost({ list }: Pick<Loaded<unknown>, 'list'>): void {
  $(list)
    .children('.nodata')
    .append(html`<button type="button" class="btn soft" tap="onRightBtnClick">去发布</button>`);
}
