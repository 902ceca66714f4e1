import { Vek } from 'core';

// Pop-ups have the app's look, except where their opener asks for another.

type Styles = Record<string, unknown>;

/**
 * Changes styles, given by selector; properties without a value stay as they are. The browser takes each value for one property
 * and nothing more.
 */
export function restyle(rules: Record<string, Styles>): void {
  const sheet = document.head.appendChild(document.createElement('style')).sheet!;
  for (const [selector, styles] of Object.entries(rules)) {
    const { style } = sheet.cssRules[sheet.insertRule(`${selector} {}`, sheet.cssRules.length)] as CSSStyleRule;
    for (const [name, value] of Object.entries(styles)) style.setProperty(name, String(value ?? ''));
  }
}

export const pixels = (size: unknown): string => (Vek.isNumber(size) ? `${size}px` : '');

/** The colour of a backdrop with this darkness, from 0 to 1. */
export const shade = (opacity: unknown): string => (Vek.isNumber(opacity) ? `rgb(0 0 0 / ${opacity})` : '');

/** Backdrop and rows of a list in a dialog. */
export function restyleList(asked: Styles): void {
  restyle({
    '.dialog-mask': { 'background-color': shade(asked.modalOpacity) },
    '.choice': {
      'background-color': asked.menuBgColor,
      color: asked.textColor,
      'justify-content': asked.textAlign,
      'border-color': asked.splitColor,
    },
    '.choice:nth-child(even)': { 'background-color': asked.menuBgColor2 },
    '.choice.checked': { 'background-color': asked.activeBgColor, color: asked.activeColor },
  });
}
