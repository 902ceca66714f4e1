// What a person meets everywhere: she saves something, the server does it, and its answer is lost on the way. She must not
// hear that it failed, and a second tap must not do it once more unasked.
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

/** What `save` asks before it sends the same once more. */
const question = '仍要再提交一次吗';

declare global {
  interface Window {
    /** What pages have sent by `save` since the page was opened, without the times. */
    sent: string[];
    hears?: true;
  }
}

/** A page's script carries `save` only where it uses it. An edition's variant is tried where its own source saves. */
function saves({ name, address, source }: Stop): boolean {
  const script = join(dist, 'widget', `${beside(name, 'script')}.js`);
  const isOther = name === address || (existsSync(source) && readFileSync(source, 'utf8').includes('save('));
  return isOther && existsSync(script) && readFileSync(script, 'utf8').includes(question);
}

/** Loses the answer to the first change that a page sends: what is empty tells nothing. */
function listen(): void {
  if (window.hears || typeof core === 'undefined') return;
  window.hears = true;
  const { sent } = window.top!;
  let isSaving = false;
  const { events } = device;
  const { send } = events;
  events.send = (name, extra) => {
    // So `save` tells other pages when a change begins and ends.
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
 * Does the next thing that somebody does who wants to get done: answers what is asked, fills what is empty, and taps what
 * she has not tapped yet, first what fills a form, then what promises an end; or `again` the same. Answers what that was.
 * `doors` lead to other pages.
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

  // The phone's own sheets, as for a photo.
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

  /** The first option of a question. */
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
    // What was refused may go through once more is filled.
    .filter(({ element, name, rank }) => {
      const counts = !tapped.includes(name) || element.matches(unanswered);
      return counts || (rank === 1 && !doors.includes(name) && tapped.lastIndexOf(name) < lastOther);
    })
    .sort((one, other) => one.rank - other.rank);
  const [next] = again ? taps.filter(({ name }) => name === again) : taps;
  return next && tap(next.element, next.name);
}

/** Whoever hasn't saved anything after so many taps won't. */
const patience = 25;

/** Views are noted whenever a page is opened or read. */
const notes = ['contentLogs', 'pageVisits'];

/** How many records each table holds. Those that nobody has read yet are left alone. */
const countRecords = (db: object) =>
  new Map(
    Object.entries(Object.getOwnPropertyDescriptors(db)).flatMap(([name, { value }]): [string, number][] =>
      Array.isArray(value) && !notes.includes(name) ? [[name, value.length]] : [],
    ),
  );

/** Saves something in the page, twice. Answers what is wrong; undefined when nothing could be saved. */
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
    // `__name` is what tsx wraps around the functions within it.
    const deed = await top.evaluate(
      `((__name) => (${goOn.toString()})(...${JSON.stringify(again ? [[], [], again] : [tapped, doors])}))((inner) => inner)`,
    );
    // The phone takes a moment to hand a photo over.
    if (deed === 'phone 完成') await top.waitForTimeout(500);
    await rest();
    return deed as string | undefined;
  };

  while (!(await sent()).length) {
    const deed = tapped.length < patience ? await step() : undefined;
    if (!deed) return { tapped };
    tapped.push(deed);
    // What opened another page was no save.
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
    // A second tap right after the first would count as a double tap.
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
