// The input at the foot of a page with comments and replies. Pages import `replyBar.css`.
import { $, definePage } from 'core';
import markup from './replyBar.html';

export interface Reply {
  content: string;
  /** The id of the reply that is answered; without it the user answers the author of the page. */
  reply_comment_id?: string;
}

export interface ReplyBar {
  /** Lets the user answer somebody else than the author of the page. */
  answer(name: string, reply_comment_id?: string): void;
}

/** Adds the bar to the end of the page. `send` answers whether the server has taken the reply; if not, the typed text stays. */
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
    /** The back key closes the open bar first, and only then the page. */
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
