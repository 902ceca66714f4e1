import { rowsOf, type ServerRecord, Vek } from 'core';
import { flag, text } from 'kit';

/** How the codes of `item_type` are laid out and answered. */
const kinds: Record<string, Pick<Question, 'isText' | 'takesSeveral'>> = {
  '0': { isText: false, takesSeveral: false },
  '1': { isText: false, takesSeveral: true },
  '2': { isText: true, takesSeveral: false },
  '3': { isText: false, takesSeveral: false },
  '4': { isText: false, takesSeveral: true },
};

export interface Option {
  id: string;
  itemId: string;
  text: string;
  /** Path on the file server, or "". */
  picture: string;
  /** It has a box of its own for a text that goes with the choice. */
  takesText: boolean;
  typed: string;
  isChosen: boolean;
}

export interface Question {
  text: string;
  isText: boolean;
  takesSeveral: boolean;
  /** That of a free text stands for the text. */
  options: Option[];
}

/** A question with what the user has answered before. */
export function readQuestion(record: ServerRecord): Question {
  const saved = rowsOf(Vek.getVal(record, 'dataList', '1'));
  const kind = kinds[text(record, 'item_type')] ?? kinds['0']!;
  return {
    text: text(record, 'item_name'),
    ...kind,
    options: rowsOf(Vek.getVal(record, 'questItemSub', '1')).map((option) => {
      const id = text(option, 'option_id');
      const answer = saved.find((one) => text(one, 'option_id') === id);
      return {
        id,
        itemId: text(option, 'item_id'),
        text: text(option, 'option_name'),
        picture: text(option, 'option_img'),
        takesText: flag(option, 'is_input'),
        typed: text(answer, 'option_value') || (kind.isText ? '' : text(option, 'option_value')),
        isChosen: Boolean(answer),
      };
    }),
  };
}

/** "A" to "S"; further options have none. */
export const letterOf = (at: number): string => 'ABCDEFGHIJKLMNOPQRS'.charAt(at);
