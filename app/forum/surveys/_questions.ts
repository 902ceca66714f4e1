import { rowsOf, type ServerRecord, Vek } from 'core';
import { flag, text } from 'kit';

/** How a question is answered, by its `item_type`. */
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
  /** The path on the file server, or "". */
  picture: string;
  /** Whether the option has a text field of its own. */
  takesText: boolean;
  typed: string;
  isChosen: boolean;
}

export interface Question {
  text: string;
  isText: boolean;
  takesSeveral: boolean;
  /** The options to choose from. A question with a free text has one option, which stands for the text. */
  options: Option[];
}

/** A question with the user's earlier answer. */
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

/** The letters "A" to "S"; further options have no letter. */
export const letterOf = (at: number): string => 'ABCDEFGHIJKLMNOPQRS'.charAt(at);
