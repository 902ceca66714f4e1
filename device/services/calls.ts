/*
 * Simulates calls and text messages for a page. `call` starts `ring`, which reports the progress
 * through `tell` to the listeners of all pages, since `listeners` is shared by every client.
 * Messages don't use the listeners: they return their outcome directly.
 */
import type { Phone } from '../contract';
import type { Client } from '../windows/client';
import { h } from '../screen/dom';
import { post } from './notifications';
import { refusal } from './permissions';
import { button, cancelled, simulatedPage } from './simulated';

type State = 'ringing' | 'active' | 'ended';

const listeners = new Set<(state: State) => void>();
/**
 * Goes through a copy, so a listener that adds or removes one doesn't change the current round.
 */
const tell = (state: State) => [...listeners].forEach((listener) => listener(state));

/** Simulates the call to this number. The developer decides whether it is answered. */
async function ring(number: string): Promise<void> {
  await simulatedPage<void>(
    '拨打电话',
    undefined,
    (hangUp) => {
      const state = h('p', { role: 'status' }, '正在呼叫…');
      const taken = button(
        '对方接听',
        () => {
          tell('active');
          state.textContent = '通话中';
          // Without its button the call can't be answered a second time.
          taken.remove();
        },
        'primary',
      );
      return [
        h('strong', { className: 'large' }, number),
        state,
        h(
          'div',
          { className: 'choices' },
          taken,
          button('挂断', () => hangUp(), 'destructive'),
        ),
      ];
    },
    'call',
  );
  tell('ended');
}

export function phoneFor(client: Client): Phone {
  return {
    async call(number) {
      if (!/\d/.test(number)) return { ok: false, error: '电话号码不正确' };
      // Not awaited: `ok` means that the call has begun, and its end is told through `onCall`.
      void ring(number);
      return { ok: true };
    },
    onCall(listener) {
      // A wrapper of its own for each registration lets `delete` remove exactly this one, even if
      // the same function was registered twice.
      const heard = (state: State) => client.call(listener, state);
      listeners.add(heard);
      return client.onEnd(() => void listeners.delete(heard));
    },
    async sms({ numbers, text, silent }) {
      if (silent) {
        const refused = await refusal('sms');
        // A real phone shows nothing. Here the developer sees what would have gone out.
        if (!refused) post({ title: `短信已发给 ${numbers.join('、')}`, text });
        return refused ?? { ok: true };
      }
      const sent = await simulatedPage('发送短信', false, (answer) => [
        h('p', { className: 'soft' }, `收件人：${numbers.join('、')}`),
        h('textarea', { value: text, rows: 8, 'aria-label': '短信内容' }),
        h(
          'div',
          { className: 'choices' },
          button('已发送', () => answer(true), 'primary'),
          button('没有发送', () => answer(false)),
        ),
      ]);
      return sent ? { ok: true } : cancelled('短信没有发送');
    },
  };
}
