// The row of an article, for `list({ row: 'article', fields: articleFields })`. The page's style sheet imports `_row.css`.
import { $, Dates, type ServerRecord } from 'core';
import { text } from 'kit';
import { openArticle } from '../shared/opening';
import templates from './_row.html';

$(document.body).append(templates);

/**
 * The fields of an article's row. The oldest services use capital letters, send the time ready to show, and don't tell what
 * was read.
 */
export function articleFields(article: ServerRecord): ServerRecord {
  const time = Dates.getDate(text(article, 'crDate'));
  return {
    title: text(article, 'newTitle', 'NEW_TITLE'),
    abstract: text(article, 'newAbstract', 'NEW_ABSTRACT'),
    cover: text(article, 'coverImg', 'COVER_IMG'),
    time: time ? Dates.format(time, 'yyyy-MM-dd HH:mm:ss') : text(article, 'CR_DATE'),
    state: text(article, 'READSTATEDESCRIBE'),
    look: text(article, 'READSTATE') === '0' ? 'unread' : '',
  };
}

/** Opens an article without the share button in the header. */
export const openUnshared = (article: ServerRecord): Promise<void> =>
  openArticle(article, { params: { rightBtnIcon: '', new_info: undefined } });
