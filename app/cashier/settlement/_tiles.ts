import { $, definePage } from 'core';
import { draw } from 'kit';
import { asReceived, brandOf, type Part, taken, yuan } from '../_payTypes';
import { isReturn } from '../_sale';
import { member } from './_member';
import { parts, payinfo } from './_split';
import { summary } from './_summary';

/** Pay types that the app can't take: they belong to the counter's terminal, or the platform takes them off. */
const fixed = [
  'PLATCONPON',
  'MCHCONPON',
  'PAYBYCARD',
  'FUYOUCARD',
  'FUYOUWXPAY',
  'FUYOUALIPA',
  'JDPAY',
  'PUFACARD',
  'MISICBCPAY',
];
export const isFixed = ({ code }: Part): boolean => isReturn() || fixed.includes(code);

function isShown(part: Part): boolean {
  if (!part.amount && (isReturn() || part.code === 'PAYBYCARD')) return false;
  return !(part.code in taken);
}

let tapped = '';
export const markTapped = ({ code }: Part): void => void (tapped = code);

/** The pay types whose tiles are marked: those that pay or, where nothing is due, the one that was tapped last. */
export function selectedParts(): Part[] {
  const ordinary = parts.filter(isShown);
  const paying = ordinary.filter(({ amount }) => amount);
  return paying.length ? paying : ordinary.filter(({ code }) => code === tapped);
}

const colors = 7;
const icons: Record<string, string> = { WXPAY: 'icon-wechat', ALIPAY: 'alipay', CASH: 'icon-cash' };

export const tiles = definePage({
  getPayTypesHtml() {
    // A tile keeps its colour whichever of the others are shown.
    const colored = parts.filter(({ code }) => !(code in taken) || code === 'VIPPURSE');
    const fields = (part: Part) => ({
      icon: icons[brandOf(part.code) ?? part.code] ?? 'icon-card',
      color: brandOf(part.code) ?? colored.indexOf(part) % colors,
      state: selectedParts().includes(part) ? 'checked' : isFixed(part) ? 'disabled' : '',
      sum: yuan(asReceived(part.amount, payinfo)),
    });
    draw('.pay-types', 'part', parts.filter(isShown), fields);
    $('.paying').toggleClass('dn', !parts.length);
    $('.no-types').toggleClass('dn', parts.length > 0);
    member.showEntries();
    summary.showSums();
  },
});
