// A list of messages to the user, each with its subject and a button to answer. The page's style sheet imports messages.css.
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
  /** The earlier text that the message answers. */
  quote?: Markup;
  /** The subject of the message, `about`, such as the question, with a heading before it. */
  heading: string;
  about: string;
  /** Further buttons beside the one for answering. */
  acts?: Markup;
}

type ListOptions = Parameters<typeof list<ServerRecord>>[0];

interface MessageListOptions extends Pick<ListOptions, 'service' | 'query' | 'rows'> {
  read: (record: ServerRecord) => Message;
  reply: (record: ServerRecord) => unknown;
  /** Opens the subject of the message. Without this function a tap on the subject answers the message. */
  open?: (record: ServerRecord) => unknown;
}

/** Fills the page's `<div class="list">` with messages. */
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
