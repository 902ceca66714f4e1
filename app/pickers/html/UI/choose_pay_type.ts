import { $, definePage, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { answer, close, openPopUp } from '../../_opener';

const { title = '', msg = '', amount = '', paytypes } = device.page.params;
const choices = readChoices(paytypes, { valueName: 'PAY_TYPE', valueTextName: 'PAY_TYPE_NAME' });

/** The colours by which people know these services; the others take theirs in turn. */
const wechat = { icon: 'icon-wechat', color: '#04af0f' };
const alipay = { icon: 'icon-wallet', color: '#00a9ed' };
const marks: Record<string, { icon: string; color?: string }> = {
  WXPAY: wechat, SQBWXPAY: wechat, ALIPAY: alipay, SQBALIPAY: alipay, CASH: { icon: 'icon-cashier' },
};
const colors = ['#ff585c', '#fd8a47', '#fbb508', '#00c880', '#43aff3', '#438fe0', '#6367f0'];

let chosen = choices.filter(({ item }) => Number(Vek.getVal(item, 'DEFAULT', '1')) === 1).at(-1) ?? choices[0];

/** Shows what is to be paid and asks how. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.vek-comfirm-title').text(title);
    $('.sum .figure').text(`${amount}元`);
    $('.sum .row-note').text(msg);
    drawChoices(choices, [chosen], ({ index, value }) => {
      const { icon, color = colors[index % colors.length] } = marks[value] ?? { icon: 'icon-card' };
      return { icon: `icon-vek-grid-item ${icon}`, color };
    });
  },

  close,

  choose(choice: Choice) {
    chosen = choice;
    markChoices([chosen]);
  },

  confirm: () => answer(chosen.item),
});
