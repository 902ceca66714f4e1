import { $, definePage } from 'core';
import { text } from 'kit';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { answer, answersAs, close, openPopUp } from '../../_opener';

const { title = '', msg = '', amount = '', paytypes } = device.page.params;
answersAs('on-choose_pay_type-callback');
const choices = readChoices(paytypes, { valueName: 'PAY_TYPE', valueTextName: 'PAY_TYPE_NAME' });

/** The colours by which people know these services; the others take theirs in turn. */
const wechat = { icon: 'icon-wechat', color: '#04af0f' };
const alipay = { icon: 'icon-wallet', color: '#00a9ed' };
const marks: Record<string, typeof wechat> = { WXPAY: wechat, SQBWXPAY: wechat, ALIPAY: alipay, SQBALIPAY: alipay };
const colors = ['#ff585c', '#fd8a47', '#fbb508', '#00c880', '#43aff3', '#438fe0', '#6367f0'];
const markOf = (code: string, place: number) => marks[code] ?? { icon: 'icon-card', color: colors[place % colors.length] };

let chosen = choices.filter(({ item }) => Number(text(item, 'DEFAULT')) === 1).at(-1) ?? choices[0];

const showSheet = (id: string) => $('.sheet').addClass('dn').filter(id).removeClass('dn').trigger('focus');

/** Shows what is to be paid and asks how. */
export const page = definePage({
  ready() {
    if (!chosen) return close();
    openPopUp(() => ($('#types').is(':visible') ? page.showPayment() : close()));
    $('.vek-comfirm-title').text(title);
    $('#message').text(msg);
    $('.figure').text(`${amount}元`);
    drawChoices(choices, [], ({ index, value }) => markOf(value, index));
    page.showPayment();
  },

  close,

  showPayment() {
    const { icon, color } = markOf(chosen.value, 0);
    $('#mark').attr('class', icon).css({ color });
    $('#type').text(chosen.text);
    showSheet('#payment');
  },

  showTypes() {
    markChoices([chosen]);
    showSheet('#types');
  },

  choose(choice: Choice) {
    chosen = choice;
    markChoices([chosen]);
    // The button that pays appears where the last row was. The delay keeps the second tap of a quick pair from hitting it.
    setTimeout(page.showPayment, 300);
  },

  confirm: () => answer(chosen.item),
});
