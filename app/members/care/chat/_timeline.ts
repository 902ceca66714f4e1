import { Dates, type ServerRecord } from 'core';
import { text } from 'kit';

/** Which messages of a conversation the page has: those between the earliest and the latest time. */
export function createTimeline() {
  const known = new Set<string>();
  let [first, last] = ['', ''];

  return {
    /** The times of the messages that are there; empty before the first. */
    begin: () => first,
    end: () => last,

    /** Takes a batch in, and answers what is new in it. Two questions may bring the same message. */
    add(messages: ServerRecord[]): ServerRecord[] {
      for (const message of [messages[0], messages.at(-1)]) {
        const date = Dates.getDate(text(message, 'create_date'));
        const time = date && Dates.format(date, 'yyyy-MM-dd HH:mm:ss');
        if (time && (!first || time < first)) first = time;
        if (time && time > last) last = time;
      }
      return messages.filter((message) => {
        const id = text(message, 'msg_id');
        return !known.has(id) && known.add(id);
      });
    },
  };
}
