/*
 * Defines the table of questions about clocking and fills it from a short list. Each entry of the
 * list holds a text, its options and the right ones by position, and the table turns these into
 * objects with ids.
 */
import { tables } from '../../server/database';
import type { ClockKind } from './shiftWork';

/** A question that a clerk has to answer before clocking in or out. */
export interface ClockQuestion {
  id: string;
  before: ClockKind;
  text: string;
  options: { id: string; text: string; isRight: boolean }[];
}

declare module '../../server/database' {
  interface Database {
    clockQuestions: ClockQuestion[];
  }
}

/**
 * The numbers at the end are positions in the options, counted from 0: [0, 1, 3] marks the first,
 * second and fourth. Reordering the options means changing these numbers too.
 */
const questions: [text: string, options: string[], right: number[]][] = [
  ['顾客进店后，应在多久之内问好？', ['3 秒', '30 秒', '1 分钟', '等顾客开口'], [0]],
  ['羊毛大衣应该怎样清洗？', ['机洗', '热水手洗', '干洗', '漂洗'], [2]],
  ['开店前要检查哪些地方？', ['橱窗与灯光', '试衣间', '隔壁店的折扣', '收银备用金'], [0, 1, 3]],
];

tables({
  // Ids follow from the order: the third question is 71 + 2 = 73, and its options are 731 to 734.
  // An option's id thus differs from those of other questions, but moving an entry changes the
  // ids. All these questions belong to clocking in.
  clockQuestions: () =>
    questions.map(([text, options, right], at) => ({
      id: String(71 + at),
      before: '上班',
      text,
      options: options.map((option, place) => ({ id: `${71 + at}${place + 1}`, text: option, isRight: right.includes(place) })),
    })),
});
