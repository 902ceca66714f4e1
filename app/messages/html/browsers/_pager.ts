import { $, definePage, type ServerRecord } from 'core';
import { PopUp } from 'kit';

let messages: ServerRecord[] = [];
let at = 0;
let draw: (message: ServerRecord, position: number, count: number) => void;

const listed = (given: unknown): ServerRecord[] => (Array.isArray(given) ? given : []);

/** Pages through a few messages on a card over the main window. */
export const pager = definePage({
  /** The card stays hidden until there is something to show. */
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

  /** Called by the main window, which has another list now. The place in it stays as far as there is one. */
  reShowMsgs(given: unknown) {
    if (!listed(given).length) return;
    messages = listed(given);
    at = Math.min(at, messages.length - 1);
    pager.showMsgs();
  },

  /** Takes the message that shows out of the list, and answers how many are left. */
  drop(): number {
    messages = messages.filter((_, place) => place !== at);
    pager.reShowMsgs(messages);
    return messages.length;
  },

  doClose: () => PopUp.close(),
});
