import { $, definePage } from 'core';
import { draw } from 'kit';
import { isPresale } from '../_mode';
import { brandOf, type Part, taken, yuan } from '../_payTypes';
import { isReturn, read } from '../_sale';
import { fromMember } from './_later';
import { parts } from './_split';
import { summary } from './_summary';

/** These belong to the counter's terminal, or are taken off by the platform: the app can't take them. */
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

/** Whether the bill's member has something to pay with in this way. */
function canTake({ code }: Part): boolean {
  const points = Number(read('VIP_SCORE')) || 0;
  if (code === 'SCORE') return isPresale ? points !== 0 : points > 0;
  return Number(read('VIP_ID')) > 0;
}

function isShown(part: Part): boolean {
  if (!part.amount && (isReturn() || part.code === 'PAYBYCARD')) return false;
  return !(part.code in taken) || (part.code in fromMember && canTake(part));
}

let tapped = '';
export const markTapped = ({ code }: Part): void => void (tapped = code);

/** The tiles that pay; where nothing is due, the one that was tapped last. */
export function selectedParts(): Part[] {
  const ordinary = parts.filter((part) => isShown(part) && !(part.code in taken));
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
      color: brandOf(part.code) ?? Math.max(0, colored.indexOf(part)) % colors,
      state: selectedParts().includes(part) ? 'checked' : isFixed(part) ? 'disabled' : '',
      sum: yuan(part.amount),
    });
    draw('.pay-types', 'part', parts.filter(isShown), fields);
    $('.paying').toggleClass('dn', !parts.length);
    summary.showSums();
  },
});
