// An article in a list, for `list({ row: 'article', fields: articleFields })`. The page's style sheet imports `_row.css`.
import { $, Dates, type ServerRecord } from 'core';
import { text } from 'kit';
import templates from './_row.html';

$(document.body).append(templates);

/** Some services spell the same article in capitals, and know nothing of who has read it. */
export function articleFields(article: ServerRecord): ServerRecord {
  const time = Dates.getDate(text(article, 'crDate', 'CR_DATE'));
  return {
    title: text(article, 'newTitle', 'NEW_TITLE'),
    abstract: text(article, 'newAbstract', 'NEW_ABSTRACT'),
    cover: text(article, 'coverImg', 'COVER_IMG'),
    time: time && Dates.format(time, 'yyyy-MM-dd HH:mm:ss'),
    state: text(article, 'READSTATEDESCRIBE'),
    look: text(article, 'READSTATE') === '0' ? 'unread' : '',
  };
}
