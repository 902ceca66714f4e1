// An online test as the server sends it: groups of questions of the same kind, with the user's choices.
import { rowsOf, type ServerRecord, Vek } from 'core';
import { flag, number, text } from 'kit';
import type { Question } from './_questions';

interface ExamQuestion extends Question {
  score: string;
}

const listIn = (record: unknown, name: string) => rowsOf(Vek.getVal(record, name, '1'));

function readQuestion(record: ServerRecord): ExamQuestion {
  const rightIds = Vek.getVal(record, 'trueAnswers', '1');
  const right = (Array.isArray(rightIds) ? rightIds : String(rightIds ?? '').split(',')).map(String).filter(Boolean);
  const options = listIn(record, 'opsList').map((option) => ({
    id: text(option, 'optionId'),
    text: text(option, 'content'),
    picture: text(option, 'imgUrl'),
    isChosen: number(option, 'isAnswer') === 1,
    isRight: right.length ? right.includes(text(option, 'optionId')) : undefined,
  }));
  return {
    id: text(record, 'questionId'),
    kind: text(record, 'multi'),
    text: text(record, 'content'),
    pictures: listIn(record, 'imgList').flatMap((picture) => text(picture, 'imgUrl') || []),
    options,
    score: text(record, 'questionScore'),
    wasRight: flag(record, 'isTrueQuest'),
  };
}

export const groupsOf = (test: unknown): ServerRecord[] => listIn(test, 'questList');
export const questionsOf = (group: ServerRecord): ExamQuestion[] => listIn(group, 'questList').map(readQuestion);

/** Whether the test was submitted: only then does the server send the right answers. */
export const hasRightAnswers = (test: unknown): boolean =>
  groupsOf(test).some((group) => questionsOf(group).some(({ options }) => options.some(({ isRight }) => isRight)));
