import { $, definePage, type ServerRecord } from 'core';
import { PopUp } from 'kit';

let messages: ServerRecord[] = [];
let at = 0;
let draw: (message: ServerRecord, position: number, count: number) => void;

const listed = (given: unknown): ServerRecord[] => (Array.isArray(given) ? given : []);

/** Shows a few messages one by one, on a card over the main window. */
export const pager = definePage({
  /** The card stays hidden until the first message is drawn. */
  start(drawCard: typeof draw) {
    draw = drawCard;
    messages = listed(device.page.params.msgs);
    PopUp.open();
    pager.showMsgs();
  },

  current: (): ServerRecord | undefined => messages[at],

  showMsgs(step = 0) {
    const message = messages[at + step];
    if (!message) return;
    at += step;
    $('.previous').prop('disabled', at === 0);
    $('.next').prop('disabled', at === messages.length - 1);
    draw(message, at, messages.length);
    $('.dialog').removeClass('dn');
  },

  prevMsg: () => pager.showMsgs(-1),
  nextMsg: () => pager.showMsgs(1),

  /** The main window calls this when the list has changed. The position in the list stays if possible. */
  reShowMsgs(given: unknown) {
    if (!listed(given).length) return;
    messages = listed(given);
    at = Math.min(at, messages.length - 1);
    pager.showMsgs();
  },

  /** Removes the present message from the list, and answers how many are left. */
  drop(): number {
    messages = messages.filter((_, place) => place !== at);
    pager.reShowMsgs(messages);
    return messages.length;
  },

  doClose: () => PopUp.close(),
});
