/*
 * Turns the record of a post into the values and markup that its card and its own page draw. Both
 * pages share the rules for files, time and nature, and `describePost` puts them together for the
 * card.
 */
import { html, listIn, type Markup, type ServerRecord, Vek } from 'core';
import { flag, mediaGrid, mediaOf, number, text } from 'kit';
import { mediaIn } from '../shared/attachments';

/** The photos and videos of a post. Older posts have no list of files, only the paths of their pictures. */
export function filesOf(post: ServerRecord, isListEnough: (files: unknown[]) => boolean = () => true): Markup {
  // The caller decides whether an empty list counts. The detail page turns it down and gets the
  // pictures of `IMGS`, while the card accepts it.
  const files = listIn(Vek.getVal(post, 'ATTACHLIST', '1'));
  if (!files || !isListEnough(files)) return mediaGrid(mediaOf(text(post, 'IMGS')));
  return mediaGrid(mediaIn(files), { kind: files.map((file) => text(file, 'img_type')).find(Boolean) });
}

export const whenPosted = (post: ServerRecord): string => Vek.getFormatDateString(text(post, 'post_date'), '0');

/**
 * A name from the server wins. Without one only type 1 gets a label, and other posts show none.
 */
export const natureOf = (post: ServerRecord): string =>
  text(post, 'nature_name') || (text(post, 'nature_type') === '1' ? '官方' : '');

const cover = (post: ServerRecord): Markup =>
  html`<div class="card-cover"><img isload="0" loadsrc="${text(post, 'COVER_IMG')}" img_type="attachment" alt=""></div>`;

/** The fields of a post's card that its record lacks. */
export function describePost(post: ServerRecord): ServerRecord {
  // Kind 0 shows files and kind 1 a cover, if it has one. Others, such as the 2 that the editor
  // saves for a post without files, show neither.
  const kind = text(post, 'post_type');
  return {
    when: whenPosted(post),
    nature: natureOf(post),
    words: text(post, 'title', 'content'),
    files: kind === '0' ? filesOf(post) : '',
    cover: kind === '1' && text(post, 'COVER_IMG') ? cover(post) : '',
    like: flag(post, 'is_praised') ? 'icon-like-on active' : 'icon-like',
    comment_num: number(post, 'comment_num', 0),
    praise_num: number(post, 'praise_num', 0),
    pinned: flag(post, 'is_set_top'),
    own: flag(post, 'deltable'),
  };
}
