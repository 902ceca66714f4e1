// The posts of colleagues or stores in a list, with their photos, praises and comments. Pages import `feed.css`.
import { $, definePage, doPhotoBrowser, html, type Markup, type ServerRecord, VekApi, VekApiUI } from 'core';
import { flag, list, type List, type LookUp, request, rowsOf } from 'kit';
import markup from './feed.html';
import {
  addComment,
  addPraise,
  commentCount,
  commentLine,
  commentsOf,
  type Failed,
  isUserPraised,
  praiseCount,
  praiseLine,
  praisesOf,
} from './talk';

export interface Photo {
  /** The path as the server stores it. */
  path: string;
  /** A text in the corner of the photo. */
  note?: string;
}

/** What a post shows. Its praises and comments come from the record's `PRAISES` and `COMMENTS`. */
export interface Post {
  id: string;
  /** The name of a colleague or a store; `portrait` is the picture of either. */
  author: string;
  portrait: string;
  portraitKind?: 'user' | 'depot';
  when: string;
  tags?: string[];
  words?: string;
  photos: Photo[];
  /** Short facts such as "12 次浏览". */
  facts?: string[];
  /** Whether the post has a button that runs `remove`. */
  isRemovable?: boolean;
}

type Act = (record: ServerRecord) => unknown;

export interface FeedQuery {
  service: LookUp['service'];
  pageSize: number;
  query: (asked: { page: number; size: number; tab: string }) => object;
}

export interface FeedOptions extends FeedQuery, Pick<Parameters<typeof list>[0], 'tabs'> {
  describe: (record: ServerRecord) => Post;
  /** Runs on a tap on the post, except on its text, buttons and praises. */
  open?: Act;
  /** Runs on a tap on the comment button. By default the button shows and hides an input for a comment. */
  comment?: Act;
  /** The inputs for comments are always visible, and there is no comment button. */
  hasOpenBoxes?: boolean;
  /** Without this function the post has no share button. */
  share?: Act;
  remove?: Act;
  /** The message for a praise that failed without a reason. */
  praiseFailed?: Failed;
}

export interface Feed extends List {
  /** Loads a post anew. Undefined when the list no longer has it; after a failure the post stays as it is. */
  read(post: ServerRecord): Promise<ServerRecord | undefined>;
}

const maxPhotos = 9;
const columnsFor = (count: number) => (count === 1 ? 1 : count === 2 || count === 4 ? 2 : 3);

/**
 * Shows at most nine photos and the number of the others, which can be seen in the viewer. The page has to define
 * `openPhoto`.
 */
export function photoGrid(photos: Photo[]): Markup {
  if (!photos.length) return html``;
  const tiles = photos.map(
    ({ path, note }, at) =>
      html`<div class="photo ${at >= maxPhotos && 'dn'}" tap="openPhoto" path="${path}" aria-label="图片"><img isload="0" loadsrc="${path}" img_type="style" type="1" alt="">${note && html`<i class="photo-note">${note}</i>`}</div>`,
  );
  const more = photos.length - maxPhotos;
  return html`<div class="photoes col${columnsFor(photos.length)}">${tiles}${more > 0 && html`<div class="more-hint">+${more}</div>`}</div>`;
}

/** The address of a photo, which may still be on this phone only. */
const addressOf = (path: string) => (/^\w+:/.test(path) ? device.files.address(path) : VekApi.getImage(path));

/** Enlarges a photo. The viewer also holds the photos of the grid that are hidden. */
export function openPhoto(_record: unknown, tapped: HTMLElement): void {
  const photos = $(tapped).parent().children('.photo').toArray();
  const imageUrls = photos.map((photo) => addressOf(photo.getAttribute('path')!));
  doPhotoBrowser({ imageUrls, activeIndex: photos.indexOf(tapped), showList: false, tapClose: false });
}

/** Taps on these parts don't open the post: they are meant for the text, or have missed a button. */
const quiet = '.post-text, .acts, .post-praises, .post-box';

/**
 * Fills the page's list with posts, as `list` does, and lets the user praise them and comment on them:
 *
 *     feed({ service, query, describe: (report) => ({ id: text(report, 'id'), … }), open: page.openReport });
 */
export function feed(options: FeedOptions): Feed {
  const { describe, open, comment, hasOpenBoxes, share, remove, praiseFailed, ...asked } = options;
  $(document.body).append(markup);

  /** The server may leave the user's name out of the praises, so the user's own praise is remembered in the record. */
  const hasPraised = (record: ServerRecord) => flag(record, 'isUserPraised') || isUserPraised(praisesOf(record));

  function talk(record: ServerRecord): Markup {
    const [praises, comments] = [praisesOf(record), commentsOf(record)];
    const isPraised = hasPraised(record);
    const said = commentCount(record);
    const names = praiseLine(praises);
    return html`<div class="acts">
        <button type="button" class="act ${isPraised ? 'icon-like-on active' : 'icon-like'}" tap="praisePost" aria-label="赞">${praiseCount(record)}</button>
        ${hasOpenBoxes ? html`<span class="act icon-comment">${said}</span>` : html`<button type="button" class="act icon-comment" tap="commentPost" aria-label="评论">${said}</button>`}
        ${share && html`<button type="button" class="act icon-share" tap="sharePost" aria-label="分享">分享</button>`}
      </div>
      ${names && html`<div class="post-praises"><i class="icon-f510"></i>${names}</div>`}
      ${comments.length > 0 && html`<div class="post-comments">${comments.map(commentLine)}</div>`}`;
  }

  /**
   * Redraws the praises and comments of a post, but not the input in which the user may be writing. Without `changes` the
   * server may have saved the praise or comment all the same, so the post is read again.
   */
  async function redraw(record: ServerRecord, changes: ServerRecord | undefined, part: HTMLElement): Promise<void> {
    Object.assign(record, changes ?? (await read(record)));
    $(part).closest('.post').find('.post-talk').html(talk(record));
  }

  function fields(record: ServerRecord): ServerRecord {
    const { tags = [], photos, facts = [], portraitKind = 'user', words = '', ...post } = describe(record);
    return {
      ...post,
      words,
      portraitKind,
      marks: html`${tags.map((tag) => html`<i class="tag">${tag}</i>`)}`,
      photos: photoGrid(photos),
      facts: facts.join(' · '),
      talk: talk(record),
      hasBox: !comment,
      box: hasOpenBoxes ? '' : 'dn',
    };
  }

  const functions = definePage({
    openPhoto,
    removePost: (record: ServerRecord) => remove?.(record),
    sharePost: (record: ServerRecord) => share?.(record),

    openPost(record: ServerRecord, _post: HTMLElement, event: Event) {
      if (!(event.target as Element).closest(quiet)) open?.(record);
    },

    async praisePost(record: ServerRecord, button: HTMLElement) {
      if (hasPraised(record)) return;
      const changes = await addPraise(describe(record).id, praiseFailed);
      await redraw(record, changes && { ...changes, isUserPraised: '1' }, button);
    },

    commentPost(record: ServerRecord, button: HTMLElement) {
      if (comment) return void comment(record);
      const box = $(button).closest('.post').find('.post-box').toggleClass('dn');
      if (!box.hasClass('dn')) VekApiUI.focusInput(box.children('input'));
    },

    async sendComment(record: ServerRecord, part: HTMLElement) {
      const box = $(part).closest('.post-box');
      const words = String(box.children('input').val()).trim();
      if (!words) return;
      const changes = await addComment(describe(record).id, words);
      if (changes) box.toggleClass('dn', !hasOpenBoxes).children('input').val('');
      await redraw(record, changes, part);
    },
  });

  $(document).on('keydown', '.post-input', ({ key, currentTarget, originalEvent }) => {
    if (key === 'Enter' && !originalEvent?.isComposing)
      void functions.sendComment($(currentTarget).closest('.post').data('record'), currentTarget);
  });

  const posts = list({ ...asked, row: 'post', fields });

  async function read(post: ServerRecord): Promise<ServerRecord | undefined> {
    const { id } = describe(post);
    const isIt = (one: ServerRecord) => describe(one).id === id;
    const own = Math.floor(Math.max(posts.records().findIndex(isIt), 0) / asked.pageSize) + 1;
    const tab = $('.vektab.active').attr('val') ?? '';
    // Newer posts may have moved it to the next page.
    for (const page of [own, own + 1]) {
      const { success, data } = await request(asked.service, asked.query({ page, size: asked.pageSize, tab }));
      if (!success) return post;
      const found = rowsOf(data).find(isIt);
      if (found) return found;
    }
    return undefined;
  }

  return { ...posts, read };
}
