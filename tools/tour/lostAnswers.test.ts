// Tests the case that the user saves something, the server does it, and the answer is lost. The page must not say that
// saving has failed, and a second tap must not save again without a question.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect } from '@playwright/test';
import type { Opening } from '.';
import { dist } from '../build';
import { beside, isOwn } from '../files';
import { test } from './fixture';
import type { Guide } from './guide';
import { readPlan, type Stop } from './stops';

declare const core: typeof import('core');

/** A part of the question that `save` asks before it sends the same change again. */
const question = '仍要再提交一次吗';

declare global {
  interface Window {
    /** The changes that pages have sent by `save` since the page was opened, without their times. */
    sent: string[];
    hears?: true;
  }
}

/**
 * Whether a page uses `save`: only then its script contains the question. An edition's variant is tested if its own
 * source saves.
 */
function saves({ name, address, source }: Stop): boolean {
  const script = join(dist, 'widget', `${beside(name, 'script')}.js`);
  const isOther = name === address || (existsSync(source) && readFileSync(source, 'utf8').includes('save('));
  return isOther && existsSync(script) && readFileSync(script, 'utf8').includes(question);
}

/** Replaces the answer to the first change that a page sends by an empty one. */
function listen(): void {
  if (window.hears || typeof core === 'undefined') return;
  window.hears = true;
  const { sent } = window.top!;
  let isSaving = false;
  const { events } = device;
  const { send } = events;
  events.send = (name, extra) => {
    // `save` sends this event when a change begins and ends.
    const { isKnown, isReading } = (extra as { data?: { isKnown?: boolean; isReading?: boolean } } | undefined)?.data ?? {};
    if (name === 'kitChange') isSaving = isKnown === undefined && !isReading;
    send(name, extra);
  };
  core.$.ajaxPrefilter((options) => {
    if (!isSaving) return;
    const change = JSON.stringify([options.url, options.data]).replace(/\d{13}|\d\d:\d\d:\d\d/g, '');
    if (sent.push(change) === 1) options.dataFilter = () => '';
  });
}

/**
 * Makes the next step towards saving, as a user would: answers a question, fills an empty field, or taps something new.
 * Elements that fill a form come first, then buttons that seem to save. With `again` that step is repeated. Returns the
 * name of the step. `doors` lead to other pages.
 */
function goOn(tapped: string[], doors: string[], again?: string): string | undefined {
  const within = (page: Document): Document[] => [
    page,
    ...[...page.querySelectorAll('iframe')].flatMap((frame) => (frame.contentDocument ? within(frame.contentDocument) : [])),
  ];
  const isShown = (element: Element) => element.checkVisibility({ visibilityProperty: true });
  const find = <T extends HTMLElement>(page: Document, selector: string) =>
    [...page.querySelectorAll<T>(selector)].filter(isShown);
  const tap = (element: HTMLElement, name: string) => {
    element.click();
    return name;
  };

  // Sheets of the phone itself, as for choosing a photo.
  for (const name of ['完成', '相 册', '照片 2']) {
    const isMeant = (button: HTMLButtonElement) =>
      !button.disabled && (button.innerText.trim().startsWith(name) || button.ariaLabel === name);
    const button = find<HTMLButtonElement>(document, '#layers button').find(isMeant);
    if (button) return tap(button, `phone ${name}`);
  }
  const [sure] = find(document, '#layers .dialog .primary');
  if (sure) return tap(sure, `phone ${sure.innerText}`);

  const pages = within(document)
    .filter((page) => page !== document && isShown(page.defaultView!.frameElement!))
    .reverse();
  const popUp = pages.find(({ body }) => body?.matches('.pop') && body.innerText.trim());
  if (popUp?.body.innerText.includes('仍要再提交一次吗')) return 'asked';
  for (const page of popUp ? [popUp] : pages) {
    for (const field of find<HTMLInputElement>(page, 'input:not([type="hidden"], [readonly], :disabled), textarea:enabled')) {
      if (field.value || field.closest('.input-con')) continue;
      field.value = /手机|电话/.test(`${field.closest('label')?.innerText}${field.placeholder}`) ? '13800000001' : '1';
      for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }));
    }
  }
  if (popUp) {
    const [button] = ['.surebtn', '.primary', '[tap]:not(.dialog-mask), button'].flatMap((one) => find(popUp, one));
    if (button) return tap(button, `pop-up ${button.innerText.trim()}`);
  }

  /** The first option of an unanswered question in a test. */
  const unanswered = '.option[aria-pressed="false"]:first-of-type';
  const lastOther = tapped.reduce((last, name, at) => (name.startsWith('end') ? last : at), -1);
  const taps = pages
    .flatMap((page) => find(page, `[tap]:not([tap=""]), button, .photo-add, ${unanswered}`))
    .filter((element) => !element.matches('[data-type="left"] *, :disabled, .disabled, .nodata *, .photo-del, .vektab'))
    .map((element) => {
      const [does, text] = [
        element.getAttribute('tap') || element.className,
        element.innerText.trim().replace(/\s+/g, ' ').slice(0, 12),
      ];
      if (element.matches(`.form-row, .photo-add, .vek-op, ${unanswered}`)) return { element, name: `fill ${does}`, rank: 0 };
      const isEnd = /保存|提交|确认|确定|发布|发表|发送|回复|评论|删除|通过|同意|驳回|完成|打卡|关注|赞|兑换|领取/.test(text);
      const rank = isEnd ? 1 : element.matches('.btn, .rig-btn, button') ? 2 : 3;
      return { element, name: `${isEnd ? 'end' : 'tap'} ${does} ${text}`, rank };
    })
    // A button may be tapped again after more of the form has been filled in, as the first try may have been refused.
    .filter(({ element, name, rank }) => {
      const counts = !tapped.includes(name) || element.matches(unanswered);
      return counts || (rank === 1 && !doors.includes(name) && tapped.lastIndexOf(name) < lastOther);
    })
    .sort((one, other) => one.rank - other.rank);
  // Where every tap counts, as for people who come in, a second one is meant to save again.
  const [next] = again ? taps.filter(({ element, name }) => name === again && !element.matches('[repeat]')) : taps;
  return next && tap(next.element, next.name);
}

/** A page that hasn't saved anything by then won't. */
const mostSteps = 25;

/** Tables that grow whenever a page is opened or read. */
const notes = ['contentLogs', 'pageVisits'];

/** The number of records in each table. Tables that haven't been read yet are left out, as reading would create them. */
const countRecords = (db: object) =>
  new Map(
    Object.entries(Object.getOwnPropertyDescriptors(db)).flatMap(([name, { value }]): [string, number][] =>
      Array.isArray(value) && !notes.includes(name) ? [[name, value.length]] : [],
    ),
  );

/** Saves something in the page twice, and returns the faults; without `change` if nothing could be saved. */
async function loseAnswer({ top, rest, visit, records }: Guide, { address }: Stop, opening: Opening) {
  await visit(address, opening);
  await top.evaluate(() => void ((window.sent = []), (window.toastsShown = [])));
  const tapped: string[] = [];
  const doors: string[] = [];
  const windows = () => top.evaluate(() => window.phone!.windows.names());
  const sent = () => top.evaluate(() => window.sent);
  const home = (await windows()).at(-1)!;
  const step = async (again?: string): Promise<string | undefined> => {
    for (const frame of top.frames()) await frame.evaluate(listen).catch(() => {});
    const deed = await top.evaluate(`(${goOn.toString()})(...${JSON.stringify(again ? [[], [], again] : [tapped, doors])})`);
    // The phone needs a moment to pass the photo to the page.
    if (deed === 'phone 完成') await top.waitForTimeout(500);
    await rest();
    return deed as string | undefined;
  };

  while (!(await sent()).length) {
    const deed = tapped.length < mostSteps ? await step() : undefined;
    if (!deed) return { tapped };
    tapped.push(deed);
    // If the step has opened another page, it wasn't a save.
    if ((await sent()).length || (await windows()).at(-1) === home) continue;
    doors.push(deed);
    await top.evaluate((name) => window.phone!.windows.closeAbove(name), home);
  }
  const [change] = await sent();
  const toasts = () => top.evaluate(() => window.toastsShown);
  const isUnknown = (await toasts()).some((text) => text.includes('没有收到答复'));
  const before = countRecords(records());
  const last = tapped.filter((deed) => !/^(pop-up|phone)/.test(deed)).at(-1);
  for (let taps = 0; isUnknown && taps < 4 && (await sent()).lastIndexOf(change!) === 0; taps++) {
    // Without the pause the second tap would count as a part of a double tap.
    await top.waitForTimeout(350);
    if (['asked', undefined].includes(await step(last))) break;
  }

  const faults = (await toasts()).filter((text) => text.includes('失败'));
  if ((await sent()).lastIndexOf(change!) > 0)
    for (const [table, count] of countRecords(records()))
      if (before.has(table) && count > before.get(table)!) faults.push(`a second tap adds to the ${table} again`);
  return { tapped, change, faults };
}

const { stops } = await readPlan();

for (const stop of stops.filter((one) => isOwn(one.source) && saves(one))) {
  test(`${stop.name} saves, and the answer is lost`, async ({ guide }) => {
    test.setTimeout(stop.openings.length * 90_000);
    const tried: string[] = [];
    for (const opening of stop.openings) {
      const end = await loseAnswer(guide, stop, opening);
      if (end.faults) return expect(end.faults, end.tapped.join(' → ')).toEqual([]);
      tried.push(end.tapped.join(' → '));
    }
    console.warn(`${stop.name} shows nothing that could be saved`);
    test.skip(true, `tried in vain: ${tried.join(' | ')}`);
  });
}
