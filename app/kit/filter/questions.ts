import { Brel, Dates, Vek, VekApiUI } from 'core';
import { nextYear, today } from '../days';

interface Asked {
  title: string;
  isRange: boolean;
  isMulti: boolean;
  /** The value that the user entered before; for a range both ends, as "0,500". */
  value: string;
  /** The user can enter no day after today. */
  upToToday: boolean;
}

/** Undefined when the user cancels. Ids come with the names that they stand for. */
export type Question = (asked: Asked) => Promise<{ value: string; names?: string } | undefined>;

const askDate =
  (type: string, pattern: string): Question =>
  async ({ value, isRange, upToToday }) => {
    const [start, end = start] = (value || Dates.format(new Date(), pattern)).split(',');
    const enddate = upToToday ? today() : undefined;
    const choice = await VekApiUI.showDateChoose({
      type,
      range: isRange,
      date: start,
      range_start: start,
      range_end: end,
      endyear: nextYear(),
      enddate,
    });
    return choice && { value: isRange ? `${choice.start},${choice.end}` : choice.date };
  };

const askNumber: Question = async ({ title: textTitle, isRange, value }) => {
  const [range_start, range_end] = value.split(',');
  const answer = await VekApiUI.showInputDialog({
    textTitle,
    inputType: 'number',
    range: Number(isRange),
    range_start,
    range_end,
    textDefault: value,
  });
  if (answer?.index !== 1) return undefined;
  if (!isRange) return { value: answer.value };
  const ends = [answer.value.start, answer.value.end].map(String);
  // Either end of a range may be left open.
  const isReversed = ends.every((end) => end !== '') && Number(ends[0]) > Number(ends[1]);
  return { value: (isReversed ? ends.reverse() : ends).join() };
};

/** The dialogs in which the user enters a value that isn't in a filter's list. */
export const questions = {
  date: askDate('date', 'yyyy-MM-dd'),
  /** A day without a year, for birthdays. */
  date_day: askDate('date_day', 'MM-dd'),

  number: askNumber,

  /** A share of the full price, from 0 to 1. */
  async rate(asked) {
    const rates = (await askNumber(asked))?.value.split(',').map((rate) => Vek.getFloatValue(rate));
    if (rates?.some((rate) => rate < 0 || rate > 1)) return void VekApiUI.showToast('请输入0到1之间的数字');
    return rates && { value: rates.join() };
  },

  async clerk({ title, isMulti }) {
    const found = await Brel.chooseClerk({ title, multi: Number(isMulti) });
    return found && { value: found.clerk_id, names: [found.clerk_names ?? found.clerk_name].flat().join('、') };
  },

  async user({ title, isMulti }) {
    const found = await Brel.chooseUser({ title, multi: Number(isMulti) });
    return found && { value: found.user_id, names: found.users.map((user: Record<string, string>) => user.user_name).join('、') };
  },

  async store({ title }) {
    const found = await Brel.chooseAllDepot({ title });
    return found && { value: found.department_id, names: found.department_name };
  },
} satisfies Record<string, Question>;
