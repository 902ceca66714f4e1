// What others wrote to the user, each with what it is about and a button to answer. The page's style sheet imports
// messages.css.
import { $, definePage, type Markup, type ServerRecord, Vek } from 'core';
import { list, type List } from 'kit';
import { openProfile } from '../../engagement/shared/profile';
import type { Person } from './person';
import templates from './messages.html';

$(document.body).append(templates);

export interface Message {
  author: Person;
  at: string;
  text: string;
  /** The earlier text that this one answers. */
  quote?: Markup;
  /** What it all is about, such as the question, with a word before it. */
  heading: string;
  about: string;
  /** Buttons beside the one that replies. */
  acts?: Markup;
}

type ListOptions = Parameters<typeof list<ServerRecord>>[0];

interface MessageListOptions extends Pick<ListOptions, 'service' | 'query' | 'rows'> {
  read: (record: ServerRecord) => Message;
  reply: (record: ServerRecord) => unknown;
  /** Opens what the message is about. Where that has no page, a tap on it answers too. */
  open?: (record: ServerRecord) => unknown;
}

/** Fills the page's `<div class="list">`. */
export function messageList({ read, reply, open = reply, ...options }: MessageListOptions): List<ServerRecord> {
  definePage({
    replyToMessage: reply,
    openAbout: open,
    openAuthor: (record: ServerRecord) => openProfile(read(record).author.id),
  });
  return list({
    ...options,
    row: 'message',
    pageSize: 15,
    fields(record) {
      const { author, at, ...texts } = read(record);
      return { ...author, ...texts, when: Vek.getFormatDateString(at, '0') };
    },
  });
}
