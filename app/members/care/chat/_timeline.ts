import { Dates, type ServerRecord } from 'core';
import { text } from 'kit';

/** Remembers which messages of a conversation the page has: those between the earliest and the latest time. */
export function createTimeline() {
  const known = new Set<string>();
  let [first, last] = ['', ''];

  return {
    /** The times of the earliest and the latest message that the page has; empty while it has none. */
    begin: () => first,
    end: () => last,

    /** Takes in a batch of messages, and answers those that are new. Two queries may bring the same message. */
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
