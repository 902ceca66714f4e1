import $ from 'jquery';
import { Vek } from '../runtime/Vek';

type Input = HTMLInputElement | HTMLTextAreaElement;
type Handler = (this: Input, event: JQuery.TriggeredEvent) => void;

interface Handlers {
  oninput?: Handler;
  onfocus?: Handler;
  onblur?: Handler;
  onkeyup?: Handler;
}

/** Calls the page's function that an attribute names; false when there is no such function. */
function callNamed(element: Element, attribute: string, ...args: unknown[]): boolean {
  const handler = Vek.eval(element.getAttribute(attribute), element);
  if (typeof handler === 'function') handler.apply(element, args);
  return typeof handler === 'function';
}

const byAttribute = (attribute: string): Handler =>
  function () {
    callNamed(this, attribute, this.value, this);
  };

/** Whether an input method uses the key that is down. Its Enter takes over a suggestion and must not start a search. */
let isComposing = false;

const defaults: Required<Handlers> = {
  oninput: byAttribute('onvekinput'),
  onfocus: byAttribute('onvekfocus'),
  onblur: byAttribute('onvekblur'),
  onkeyup(event) {
    if (callNamed(this, 'onvekkeyup', event.keyCode, this.value)) return;
    if (event.keyCode !== 13 || isComposing || this.tagName === 'TEXTAREA') return;
    this.blur();
    if (!callNamed(this, 'onvekenterkey', this.value)) Vek.callFunction(Vek.eval('doSearch'), this.value);
  },
};

/** The search and clear icons beside an input show only while it contains text. */
function showIcons(input: Input): void {
  $(input)
    .parents('.ipt-panel')
    .siblings('.search-ico, .delete-ico')
    .toggleClass('show', input.value !== '');
}

/**
 * Connects inputs to the functions that their attributes name, or to the given handlers. A second call for the same
 * input replaces its handlers.
 */
export function bindInput(elements: string | Element | JQuery, handlers: Handlers = {}, force?: boolean): void {
  const { oninput, onfocus, onblur, onkeyup } = { ...defaults, ...handlers };
  $(elements as Input)
    .not(force === true ? '' : '.bind-not')
    .off('.box')
    .on('input.box', ({ currentTarget }) => showIcons(currentTarget))
    .on('keydown.box', ({ keyCode }) => void (isComposing = keyCode === 229))
    .on({ 'input.box': oninput, 'focus.box': onfocus, 'blur.box': onblur, 'keyup.box': onkeyup });
}

/** Makes the icons in the page's search bars open and close their drop-down panels. */
export function bindPanels(): void {
  $('.input-con .slide-ico')
    .attr('tap', (_, tap) => tap ?? '')
    .off('click.panel')
    .on('click.panel', function () {
      const name = $(this).attr('vek-slide-con');
      const panels = $('.input-con .vek-slide-con').filter(name ? `.${name.replace(/^\./, '')}` : '*');
      const isOpen = $(this).hasClass('dw');
      if (!isOpen) $('.input-con .slide-ico.dw').trigger('click');
      $('.vek-slide-con-mask').remove();
      if (!isOpen) {
        $('<div class="vek-slide-con-mask">')
          .attr('vek-slide-con', name ?? null)
          .appendTo(document.body)
          .on('click', () => {
            this.click();
            return false;
          });
      }
      $(this).toggleClass('dw', !isOpen);
      panels.toggleClass('vek-silde-con-showmask', !isOpen)[isOpen ? 'slideUp' : 'slideDown'](200);
      callNamed(this, 'onVekSlide', isOpen ? '0' : '1');
    });
}

/** Puts the cursor into an input and opens the soft keyboard. */
export function focusInput(element: HTMLElement | JQuery): void {
  if (!globalThis.device) return;
  device.keyboard.toggle();
  $(element as HTMLElement).trigger('focus');
}
