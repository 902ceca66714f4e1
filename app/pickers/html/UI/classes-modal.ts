import { $, definePage, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { answer, close, openPopUp } from '../../_opener';

const { data, user_name = '' } = device.page.params;

/** The name of a shift with its short name and its hours. */
function describe({ item, text }: Choice): string {
  const more = ['shiftAlias', 'timeInterval'].map((field) => Vek.getVal(item, field, '1')).filter(Boolean);
  return text + more.map((one) => `（${one}）`).join('');
}

const shifts = readChoices(data, { valueName: 'shiftId', valueTextName: 'shiftName' });
const wholeDay = '全班';
/** Shifts with which a clerk does nothing else that day. */
const alone = [wholeDay, '开会', '请假'];

let chosen = shifts.filter(({ item }) => Vek.getVal(item, 'checked', '1') === 'checked');

/** Asks for the shifts that a clerk works on a day. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.list-title').text(`营业员: ${user_name}`);
    drawChoices(shifts, chosen, (shift) => ({ text: describe(shift), tick: true }));
  },

  close,

  choose(shift: Choice) {
    if (!chosen.includes(shift)) {
      chosen = alone.includes(shift.text) ? [shift] : [...chosen.filter(({ text }) => text !== wholeDay), shift];
    } else if (chosen.length > 1) {
      // The last shift stays chosen: a day without any would be taken out of the schedule.
      chosen = chosen.filter((one) => one !== shift);
    }
    markChoices(chosen);
  },

  confirm() {
    const read = ({ item }: Choice, field: string) => Vek.getVal(item, field, '1');
    answer(
      shifts
        .filter((shift) => chosen.includes(shift) && read(shift, 'shiftId') && read(shift, 'shiftName'))
        .map(({ item }) => item),
    );
  },
});
