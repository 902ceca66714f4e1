import $ from 'jquery';
import { registry } from '../../runtime/page';
import { VekApi } from '../../runtime/VekApi';
import { stopEvent } from './values';

type Target = HTMLElement | JQuery;

const first = (target: Target): JQuery => $(target as HTMLElement).first();
const stop = (isAsked: unknown) => isAsked === true && stopEvent(window.event);

/**
 * Handles a tap on an option of the class `vek-op`. Attributes of its group, of the class `vek-ops`, set the rules:
 * several may be chosen (`multi` "1"), none may be chosen (`empty` "1"), the group is locked (`edit_able` "0"). The
 * callback is told whether the option is now chosen and whether that has changed.
 */
export function onVekOpClick(
  el: Target,
  call?: ((this: HTMLElement, isChosen: boolean, el: HTMLElement, hasChanged: boolean) => unknown) | null,
  bubble?: boolean,
): false {
  const element = first(el)[0]!;
  const option = $(element).closest('.vek-op');
  const group = option.closest('.vek-ops');
  const has = (name: string, value: string) => String(group.attr(name) ?? group.data(name)) === value;
  if (!has('edit_able', '0')) {
    const wasChosen = option.hasClass('checked');
    if (!has('multi', '1')) option.siblings('.vek-op').removeClass('checked');
    const isKept = wasChosen && !has('empty', '1') && (!has('multi', '1') || group.find('.vek-op.checked').length < 2);
    option.toggleClass('checked', !wasChosen || isKept);
    call?.call(element, !wasChosen || isKept, element, !isKept);
  }
  stop(bubble);
  return false;
}

const slide = (content: JQuery, isOpen: boolean): PromiseLike<unknown> =>
  content[isOpen ? 'slideDown' : 'slideUp'](200).promise();

/**
 * Folds or unfolds a section of the class `slide_par`. The section's content has the class `vek-slide-con`, its icon
 * `slide-ico`.
 */
export async function onSlideIcoClick(
  el: Target,
  call?: (this: HTMLElement | undefined, isOpen: boolean, icon: JQuery, content: JQuery) => unknown,
): Promise<void> {
  const element = first(el);
  const section = element.closest('.slide_par');
  const icon = element.hasClass('slide-ico') ? element : (section.length ? section : element).find('.slide-ico').first();
  const content = section.length ? section.find('.vek-slide-con') : element.find('.ch-type-items');
  const isOpen = !icon.hasClass('dw');
  if (content.length) await slide(content, isOpen);
  icon.toggleClass('dw', isOpen);
  call?.call(content[0], isOpen, icon, content);
}

type OnSlide = (this: HTMLElement, section: JQuery, isOpen: boolean) => unknown;

/** Folds or unfolds the section around the icon that `par` selects. */
export function onShowVekSlideCon(el: Target, par: string, bubble?: boolean | OnSlide, callback?: boolean | OnSlide): false {
  const call = [bubble, callback].find((value) => typeof value === 'function') as OnSlide | undefined;
  const element = first(el);
  const section = element.closest(par);
  const icon = element.hasClass('slide-ico') ? element : section.find('.slide-ico');
  const isOpen = !icon.hasClass('dw');
  void slide(section.find('.vek-slide-con'), isOpen).then(() => {
    icon.toggleClass('dw', isOpen);
    section.toggleClass('vek-slide-con-show', isOpen);
    call?.call(element[0]!, section, isOpen);
  });
  stop([bubble, callback].includes(true));
  return false;
}

/** Clears an input, or the input beside the tapped clear icon. */
export function resetInput(el: Target): void {
  stopEvent(window.event);
  const element = first(el);
  const isIcon = element.is('.delete-ico.show');
  const input = isIcon ? element.siblings('.ipt-panel').find('input, .ipt').first() : element.filter('input, textarea');
  input.val('');
  input[0]?.dispatchEvent(new Event('input', { bubbles: true }));
  if (isIcon) input.trigger('focus');
}

/**
 * Adds one to a number, or takes one away with `type` -1. The number is in an input, in the input of the class `ipt`
 * within the element, or in the element's text.
 */
export function onNumChange(el: Target, type: number | string, call?: boolean | ((el: Target) => unknown)): false {
  const element = first(el);
  const input = element.is('input') ? element : element.find('.ipt').first();
  const number = VekApi.getFloatValue(input.length ? input.val() : element.text());
  const next = VekApi.getFloatValue(Number(type) === -1 ? (number > 0 ? number - 1 : number) : number + 1);
  if (input.length) input.val(next);
  else element.text(next);
  if (typeof call === 'function') call(el);
  else stop(call);
  return false;
}

/** Keeps a block at the top of the screen while the rest of its parent scrolls. */
export function scrollToFixedTop(el: string | Target): void {
  $(el as HTMLElement).css({ position: 'sticky', top: 0, zIndex: 'var(--over-bar)' });
}
export const flexTop = scrollToFixedTop;

const step = (by: number) => (_: unknown, el: HTMLElement) => {
  const input = $(el).siblings('.ipt');
  onNumChange(input, by);
  input[0]?.dispatchEvent(new Event('input', { bubbles: true }));
};

// Markup alone can use these functions, without code in the page: `<div class="vek-op" tap="onVekOpClick">`, and "less"
// and "more" in a `stepper`.
Object.assign(registry, {
  onVekOpClick: (_: unknown, el: HTMLElement) => onVekOpClick(el),
  onSlideIcoClick: (_: unknown, el: HTMLElement) => onSlideIcoClick(el),
  less: step(-1),
  more: step(1),
});
