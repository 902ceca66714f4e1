// The line at the foot of a page in which people answer each other. It brings its look with replyBar.css.
import { $, definePage } from 'core';
import markup from './replyBar.html';

export interface Reply {
  content: string;
  /** The answer that this one answers; without it the reply goes to the page's own subject. */
  reply_comment_id?: string;
}

export interface ReplyBar {
  /** Lets the person answer somebody else than the page's author. */
  answer(name: string, reply_comment_id?: string): void;
}

/**
 * Adds the bar to the end of the page. `send` tells whether the reply is with the server: until then text and addressee
 * stay.
 */
export function replyBar(author: string, send: (reply: Reply) => Promise<boolean>): ReplyBar {
  $(document.body).append(markup);
  const bar = $('.reply-bar');
  const input = bar.children<HTMLInputElement>('input');
  let addressee = '';

  const typed = () => String(input.val()).trim();
  const address = (name: string, id = '') => {
    addressee = id;
    input.attr('placeholder', `回复　${name}`);
  };

  function show(): void {
    bar.children('button').prop('disabled', !typed());
    bar.children('i').toggleClass('dn', !input.val());
  }

  function open(isOpen: boolean): void {
    bar.toggleClass('open', isOpen);
    $('.reply-mask').toggleClass('dn', !isOpen);
  }

  function close(): void {
    input.val('').trigger('blur');
    address(author);
    show();
    open(false);
  }

  async function publish(): Promise<void> {
    const content = typed();
    if (!content || (await send({ content, ...(addressee && { reply_comment_id: addressee }) }))) close();
  }

  input
    .on('focus', () => open(true))
    .on('input', show)
    .on('keydown', ({ key, originalEvent }) => {
      if (key !== 'Enter' || originalEvent?.isComposing) return;
      input.trigger('blur');
      void publish();
    });
  definePage({
    closeReply: close,
    publishReply: publish,
    /** Leads from the open line back to the page. */
    onKeyBackCall() {
      const wasOpen = bar.is('.open');
      close();
      return !wasOpen;
    },
    clearReply: () => void input.val('').trigger('input').trigger('focus'),
  });
  address(author);

  return {
    answer(name, reply_comment_id) {
      address(name, reply_comment_id);
      input.trigger('focus');
    },
  };
}
