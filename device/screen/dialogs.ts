/*
 * Builds the dialogs that a page can open over the app. Questions go through `ask`, which puts the
 * built element in a layer and settles the promise with the value given to `answer`, or with a
 * fixed value if the user leaves. Progress works differently: one box in `#progress`, outside the
 * layers, serves all clients, and `shownBy` holds the client that showed it last.
 */
import type { Dialogs } from '../contract';
import type { Client } from '../windows/client';
import { $, h } from './dom';
import { ask } from './layers';
import { toast } from './toast';

function box(title: string | undefined, text: string | undefined, buttons: HTMLElement[]): HTMLElement {
  return h(
    'div',
    { className: `dialog${buttons.length > 2 ? ' tall' : ''}`, role: 'alertdialog', 'aria-modal': true },
    title ? h('h2', {}, title) : null,
    text ? h('p', {}, text) : null,
    h('div', { className: 'buttons' }, ...buttons),
  );
}

const button = (text: string, onclick: () => void, className = '') => h('button', { type: 'button', className, onclick }, text);

const isCancel = (text: string) => text === '取消';

/**
 * Asks a question and returns the position of the tapped button, counted from 1, or 0. On the screen the first button
 * is highlighted, and the one that cancels always comes last.
 */
export const confirm: Dialogs['confirm'] = ({ title, text, buttons }) =>
  ask('dialog', 0, (answer) => {
    // An empty list counts like a missing one and gives the two default buttons.
    const texts = buttons?.length ? buttons : ['确定', '取消'];
    // Each text keeps its original index while the sort moves it, so the answer follows the
    // caller's order. For ['取消', '确定'] the screen shows 确定 first, and tapping it answers 2.
    const placed = texts.map((one, index) => ({ one, index })).sort((a, b) => Number(isCancel(a.one)) - Number(isCancel(b.one)));
    return box(
      title,
      text,
      placed.map(({ one, index }, place) => button(one, () => answer(index + 1), place ? '' : 'primary')),
    );
  });

export async function alert({ title, text, button: close = '确定' }: Parameters<Dialogs['alert']>[0]): Promise<void> {
  await ask<void>('dialog', undefined, (answer) => box(title, text, [button(close, () => answer(), 'primary')]));
}

export const actionSheet: Dialogs['actionSheet'] = ({ title, buttons, destructive, cancel }) =>
  ask('sheet', 0, (answer) => {
    const all = buttons.map((text) => ({ text, className: '' }));
    if (destructive) all.push({ text: destructive, className: 'destructive' });
    // Positions count on past the buttons: with two buttons, a destructive one and a cancel text,
    // the answers are 1 to 3, and 4 for cancel. Without a cancel text that last button answers 0,
    // like leaving the sheet.
    const choices = all.map(({ text, className }, index) => button(text, () => answer(index + 1), className));
    return h(
      'div',
      { className: 'sheet', role: 'dialog', 'aria-modal': true },
      h('div', { className: 'choices' }, title ? h('h2', {}, title) : null, ...choices),
      button(cancel ?? '取消', () => answer(cancel ? all.length + 1 : 0), 'cancel'),
    );
  });

let shownBy: Client | null = null;

function hideProgress(): void {
  shownBy = null;
  $('#progress').replaceChildren();
}

function showProgress(client: Client, { title, text, modal = false }: Parameters<Dialogs['showProgress']>[0]): void {
  const texts = [title ? h('strong', {}, title) : null, text ? h('span', {}, text) : null];
  const known = $('#progress .progress');
  if (known) {
    // `replaceChildren` would print a null as the text "null", so missing texts are filtered out
    // here; `h` does this itself.
    known.querySelector('div')!.replaceChildren(...texts.filter((one) => one !== null));
  } else {
    $('#progress').append(
      h('div', { className: 'progress', role: 'status' }, h('i', { className: 'spinner' }), h('div', {}, ...texts)),
    );
  }
  $('#progress').classList.toggle('modal', modal);
  // One end handler per showing is enough. It compares `shownBy` again, so a box that another page
  // has taken over stays.
  if (shownBy === client) return;
  shownBy = client;
  // A page that has closed can't hide its progress box any more, and the box would lock the user out.
  client.onEnd(() => shownBy === client && hideProgress());
}

export const dialogsFor = (client: Client): Dialogs => ({
  toast,
  alert,
  confirm,
  actionSheet,
  showProgress: (request) => showProgress(client, request),
  hideProgress,
});
