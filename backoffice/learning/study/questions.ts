import { round } from '../../reports/figures';
import { random } from '../../server/random';

export interface Option {
  id: string;
  text: string;
  /** Stored path, or "". */
  picture: string;
  isRight: boolean;
}

export interface Question {
  id: string;
  /** "0" single choice, "1" multiple choice, "2" true or false. */
  type: string;
  text: string;
  pictures: string[];
  /** In display order. */
  options: Option[];
}

/** Ids of the chosen options, by question. */
export type Answers = Record<string, string[]>;

/** A short form of a question: with its right and its wrong options, or a statement that is true or false. */
export type Sketch = [text: string, right: string[], wrong: string[]] | [text: string, isTrue: boolean];

/** Makes a question from its short form. The order of the options doesn't show which are right, and is always the same. */
export function questionOf(sketch: Sketch, id: string): Question {
  const [text, right, wrong] = sketch;
  const option = (name: string, at: number, isRight: boolean) => ({ id: `${id}${at}`, text: name, picture: '', isRight });
  if (typeof right === 'boolean') {
    return { id, type: '2', text, pictures: [], options: [option('正确', 1, right), option('错误', 2, !right)] };
  }
  const chance = random(text);
  const names = [...right, ...wrong!].map((name) => ({ name, place: chance.next() })).sort((a, b) => a.place - b.place);
  return {
    id,
    type: right.length > 1 ? '1' : '0',
    text,
    pictures: [],
    options: names.map(({ name }, at) => option(name, at + 1, right.includes(name))),
  };
}

export const rightOptions = ({ options }: Question) => options.filter(({ isRight }) => isRight).map(({ id }) => id);

export const isAnswered = ({ id }: Question, answers: Answers) => Boolean(answers[id]?.length);

export function isRight(question: Question, answers: Answers): boolean {
  const [chosen, right] = [answers[question.id] ?? [], rightOptions(question)];
  return chosen.length === right.length && right.every((id) => chosen.includes(id));
}

/** How many questions were answered, how many answers were right, and the right ones in percent of all questions. */
export function scoreOf(questions: Question[], answers: Answers) {
  const answered = questions.filter((question) => isAnswered(question, answers)).length;
  const right = questions.filter((question) => isRight(question, answers)).length;
  const accuracy = questions.length ? round((right * 100) / questions.length) : 0;
  return { all: questions.length, answered, right, wrong: answered - right, accuracy };
}

/** The chosen options that the question has; for a single choice only the first of them. */
export function allowed({ type, options }: Question, chosen: string[]): string[] {
  const known = options.map(({ id }) => id).filter((id) => chosen.includes(id));
  return type === '1' ? known : known.slice(0, 1);
}
