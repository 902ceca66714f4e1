import $ from 'jquery';
import { Vek } from '../runtime/Vek';

type Input = HTMLInputElement | HTMLTextAreaElement;
type Handler = (this: Input, event: Event) => void;

interface Handlers {
  oninput?: Handler;
  onfocus?: Handler;
  onblur?: Handler;
  onkeyup?: Handler;
}

/** Calls the page's function that an attribute names; false when there is none. */
function callNamed(element: Element, attribute: string, ...args: unknown[]): boolean {
  const handler = Vek.eval(element.getAttribute(attribute), element);
  if (typeof handler === 'function') handler.apply(element, args);
  return typeof handler === 'function';
}

const byAttribute = (attribute: string): Handler => function () {
  callNamed(this, attribute, this.value, this);
};

const defaults: Required<Handlers> = {
  oninput: byAttribute('onvekinput'),
  onfocus: byAttribute('onvekfocus'),
  onblur: byAttribute('onvekblur'),
  onkeyup(event) {
    const { keyCode } = event as KeyboardEvent;
    if (callNamed(this, 'onvekkeyup', keyCode, this.value)) return;
    if (keyCode !== 13 || this.tagName === 'TEXTAREA') return;
    this.blur();
    if (!callNamed(this, 'onvekenterkey', this.value)) Vek.callFunction(Vek.eval('doSearch'), this.value);
  },
};

/** The search and clear icons beside a box show while it holds text. */
function showIcons(input: Input): void {
  $(input).parents('.ipt-panel').siblings('.search-ico, .delete-ico').toggleClass('show', input.value !== '');
}

/** Binds input boxes to the functions that their attributes name, or to the handlers given in their place. */
export function bindInput(elements: string | Element | JQuery, handlers: Handlers = {}, force?: boolean): void {
  const { oninput, onfocus, onblur, onkeyup } = { ...defaults, ...handlers };
  for (const input of $(elements as string).not(force === true ? '' : '.bind-not').toArray() as HTMLElement[] as Input[]) {
    input.addEventListener('input', () => showIcons(input));
    input.addEventListener('input', oninput);
    input.addEventListener('focus', onfocus);
    input.addEventListener('blur', onblur);
    input.addEventListener('keyup', onkeyup);
  }
}

/** Opens and closes the drop-down panels of the page's search bars. */
export function bindPanels(): void {
  $('.input-con .slide-ico').on('click', function () {
    const name = $(this).attr('vek-slide-con');
    const panels = $('.input-con .vek-slide-con').filter(name ? `.${name.replace(/^\./, '')}` : '*');
    const isOpen = $(this).hasClass('dw');
    $('.vek-slide-con-mask').remove();
    if (!isOpen) {
      $('<div class="vek-slide-con-mask">').attr('vek-slide-con', name ?? null).appendTo(document.body)
        .on('click', () => { this.click(); return false; });
    }
    $(this).toggleClass('dw', !isOpen);
    panels.toggleClass('vek-silde-con-showmask', !isOpen).stop(true, true)[isOpen ? 'slideUp' : 'slideDown'](200);
    callNamed(this, 'onVekSlide', isOpen ? '0' : '1');
  });
}

/** Puts the cursor into a box with the soft keyboard up. */
export function focusInput(element: HTMLElement | JQuery): void {
  if (!globalThis.device) return;
  device.keyboard.toggle();
  $(element as HTMLElement).trigger('focus');
}
