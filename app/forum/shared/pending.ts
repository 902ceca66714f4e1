// A list of questions or feedback without an answer. The page's style sheet imports talk.css.
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, type Media, mediaGrid } from 'kit';
import { openProfile } from '../../engagement/shared/profile';
import type { Person } from './person';
import templates from './pending.html';

$(document.body).append(templates);

interface Pending {
  author: Person;
  at: string;
  text: string;
  media: Media[];
}

type ListOptions = Parameters<typeof list<ServerRecord>>[0];

interface PendingListOptions extends Pick<ListOptions, 'service' | 'query'> {
  read: (record: ServerRecord) => Pending;
  /** The label of the button that opens the editor. */
  label: string;
  answer: (record: ServerRecord) => unknown;
  /** Opens the question or feedback. Without this function a tap on its text answers it. */
  open?: (record: ServerRecord) => unknown;
}

/** Fills the page's `<div class="list">`, and reads it anew whenever an editor has saved an answer. */
export function pendingList({ read, label, answer, open = answer, ...options }: PendingListOptions): List<ServerRecord> {
  definePage({
    answerPending: answer,
    openPending: open,
    openAuthor: (record: ServerRecord) => openProfile(read(record).author.id),
  });
  const pending = list({
    ...options,
    row: 'pending',
    pageSize: 15,
    fields(record) {
      const { author, at, text, media } = read(record);
      return { ...author, text, media: mediaGrid(media), when: Vek.getFormatDateString(at, '0'), answer: label };
    },
  });
  VekApiUI.addEventCallback('onAddAnswer', () => pending.refresh());
  return pending;
}
