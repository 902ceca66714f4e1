import $ from 'jquery';
import { regBox } from '../../runtime/Brel';
import { registry } from '../../runtime/page';
import { queryParameter } from '../../runtime/start';
import { Vek } from '../../runtime/Vek';

export const { getFormatNumber, getFormatNumberString, toChineseNum, getRandom } = Vek;

/** A parameter of the page as a text: from the page's address, or else from the page that opened it. */
export function getParameter(key: string): string {
  const value = queryParameter?.[key] || globalThis.device?.page.params[key];
  return Vek.isNullOrEmpty(value) || !value ? '' : String(value);
}

const entities: [pattern: RegExp, character: string][] = [
  [/&amp;?/gi, '&'],
  [/&lt;?/gi, '<'],
  [/&gt;?/gi, '>'],
  [/&nbsp;?/gi, ' '],
  [/&#39;?/gi, "'"],
  [/&quot;?/gi, '"'],
];

/** Turns "&lt;" and the like back into characters. The result is a text, and not safe to show as markup. */
export const htmlDecode = (str: string): string =>
  entities.reduce((text, [pattern, character]) => text.replace(pattern, character), str || '');

export const isValidMobile = (text?: string): boolean => Boolean(text) && regBox.mobile.test(text!);
/** Whether a text is a mobile number, or a number with an area code as "0571-88886666". */
export const isValidContact = (text?: string): boolean => isValidMobile(text) || (Boolean(text) && regBox.tel.test(text!));

const weights = Array.from({ length: 17 }, (_, at) => 2 ** (17 - at) % 11);

/** Whether a text is the number of an identity card: 15 digits, or 17 and a check character. */
export function isValidIdentity(text?: string): boolean {
  if (!text || !/^[1-9](\d{14}|\d{16}[\dX])$/.test(text)) return false;
  if (text.length === 15) return true;
  const sum = weights.reduce((total, weight, at) => total + weight * Number(text[at]), 0);
  return text[17] === '10X98765432'[sum % 11];
}

/** The distance of an element from the top of the document, in pixels. */
export function getElementTop(element: HTMLElement | JQuery | null): number {
  let top = 0;
  for (let one: Element | null = $(element as HTMLElement)[0]; one instanceof HTMLElement; one = one.offsetParent)
    top += one.offsetTop;
  return top;
}

/** Stops an event. With `permit` false the browser's own reaction to the event still happens. */
export function stopEvent(event?: Event | JQuery.Event | null, permit?: boolean): void {
  event?.stopPropagation();
  if (permit !== false) event?.preventDefault();
}

/** Starts the page's search after a tap on an icon of the class `search-ico`. */
export function onSearchBtnClick(element: Element | JQuery): void {
  const icon = $(element as Element);
  if (icon.hasClass('search-ico')) Vek.callFunction.call(icon[0], registry.doSearch);
}
