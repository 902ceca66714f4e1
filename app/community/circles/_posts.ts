// The posts of a circle: in its feed, or one post alone with its comments. Pages import `_posts.css`.
import { $, Dates, definePage, html, type Markup, type ServerRecord } from 'core';
import { draw, flag, list, type List, type LookUp, number, stars, text } from 'kit';
import type { FeedQuery } from '../shared/feed';
import { commentLine, commentsOf } from '../shared/talk';
import { type ItemPhoto, photoGrid } from './_photos';
import templates from './_posts.html';

/** A post as the server sends it. The field names of its photos differ between the circles. */
export type Post = ServerRecord;

/** What differs between the circles. */
export interface Circle extends FeedQuery {
  /** The photos in the post's grid. */
  photosOf(post: Post): ItemPhoto[];
  openPhoto(post: Post, photos: ItemPhoto[], index: number): void;
  /**
   * Opens a window to write a post. Answers the server's reply once the post is saved, and nothing when the user leaves the
   * window.
   */
  write(): Promise<unknown>;
  /** Lets the user rate a post. Answers true when the rating was saved. */
  rate(post: Post): Promise<unknown>;
  openDetail(post: Post): void;
}

/** The code of the tab with the user's own posts. */
const own = '2';

/** Finds a new post among the user's own by the address of a photo that was uploaded for it. */
export const postWith = (proof: string, { service, pageSize, query }: Circle): LookUp => ({
  service,
  params: query({ page: 1, size: pageSize, tab: own }),
  proof,
});

function timeOf(record: ServerRecord): string {
  const date = Dates.getDate(text(record, 'cardate'));
  return date ? Dates.format(date, 'yyyy-MM-dd HH:mm:ss') : '';
}

/** The feed shows only the first comments; the post's own window shows all. */
const firstComments = (comments: ServerRecord[]): Markup =>
  html`<div class="post-comments">${comments
    .slice(0, 2)
    .map((comment) => commentLine({ USER_NAME: text(comment, 'user_name'), COMMENT_CONTENT: text(comment, 'content') }))}</div>`;

const fieldsOf = (circle: Circle, post: Post, isInFeed: boolean): ServerRecord => {
  const average = number(post, 'score', 1);
  const comments = commentsOf(post);
  return {
    // Without a rating there are no stars: an empty row of stars would look like a bad one.
    score: average > 0 ? stars(text(post, 'score')) : '',
    scoreText: average > 0 ? average : text(post, 'scoreText'),
    CREATE_DATE: timeOf(post),
    PHOTOES: photoGrid(circle.photosOf(post)),
    comments: comments.length,
    firstComments: isInFeed && comments.length ? firstComments(comments) : '',
    isInFeed,
  };
};

function begin(circle: Circle): void {
  $(document.body).append(templates);
  definePage({
    onPhotoClick: (post: Post, photo: HTMLElement) => circle.openPhoto(post, circle.photosOf(post), $(photo).index()),
  });
}

/**
 * Fills the page with the posts of a circle, and lets the user rate posts and write one. The server knows each tab by its
 * position in `tabs`.
 */
export function feed(circle: Circle, tabs: string[]): void {
  begin(circle);
  const { service, pageSize, query } = circle;
  let posts: List<Post> | undefined;
  definePage({
    async toComment(post: Post) {
      if ((await circle.rate(post)) === true) posts?.refresh();
    },

    showComments: (post: Post) => circle.openDetail(post),

    async onRightBtnClick() {
      if (await circle.write()) posts?.reload();
    },
  });
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: tabs.map((name, val) => ({ name, attr: { val } })),
    // A tap on the tab that is already open loads its posts anew.
    onTabClick: () => posts?.reload(),
  });
  posts = list<Post>({
    service,
    pageSize,
    query,
    row: 'post',
    fields: (post) => fieldsOf(circle, post, true),
  });
}

/** Shows a post with its comments, from the record that the feed passes on. */
export function detail(circle: Circle, post: Post): void {
  begin(circle);
  draw('.record', 'post', post, () => fieldsOf(circle, post, false));
  const comments = commentsOf(post);
  draw('.comments', 'comment', comments, (comment) => ({
    // A comment without a score shows no stars: an empty row of stars would look like a bad rating.
    score: text(comment, 'score') ? stars(text(comment, 'score')) : '',
    CREATE_DATE: timeOf(comment),
    praised: flag(comment, 'praise'),
  }));
  $('.comments-card').toggleClass('dn', !comments.length);
}
