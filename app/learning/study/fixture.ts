/*
 * Answers quizzes for the tests by looking up the shown question in the back office's database.
 * `finish` repeats `answer` from question to question and then submits. The ids on the page must
 * therefore come from that same database.
 */
import { expect, type Frame } from '@playwright/test';
import type { TestPhone } from '../../../tools/testing/phone';

export const materials = 'MiraBrelService.clerk.material';
export const saveAnswers = `${materials}.SaveClerkMaterialQuestionService`;
export const score = `${materials}.UpdateClerkMaterialRecordOptionsService`;
export const markLearned = `${materials}.UpdateClerkMaterialStateService`;
export const clerkId = '3001';

/** All questions in the database: of materials, tests and notices. */
const questionsOf = ({ backoffice: { db } }: TestPhone) =>
  [...db.materials, ...db.exams, ...db.noticeQuizzes].flatMap(({ questions }) => questions);

/** Answers the question on the screen, right or wrong. */
export async function answer(phone: TestPhone, question: Frame | ReturnType<Frame['locator']>, isRight = true): Promise<void> {
  const id = await question.locator('[question_id]').getAttribute('question_id');
  const { options } = questionsOf(phone).find((one) => one.id === id)!;
  const wanted = options.filter((option) => option.isRight === isRight);
  // A right answer needs each right option, a wrong one just a single wrong option. If A and C of
  // four options are right, this clicks A and C, or else B.
  for (const { id: option } of isRight ? wanted : wanted.slice(0, 1)) {
    const place = question.locator(`[question_options_id="${option}"]`);
    // Clicking a chosen option could take the choice back, so options that are already pressed are
    // left alone.
    if ((await place.getAttribute('aria-pressed')) !== 'true') await place.click();
    await expect(place).toHaveClass(/active/);
  }
}

/** Answers the quiz from the present question to the last, and submits it. */
export async function finish(phone: TestPhone, quiz: Frame, isRight = true): Promise<void> {
  for (;;) {
    await answer(phone, quiz, isRight);
    const next = quiz.getByText('下一题');
    if (!(await next.isVisible())) break;
    const [position] = await quiz.locator('.position').allTextContents();
    await next.click();
    // Without this wait, the next round could still find the old question. The position changes
    // from 1/3 to 2/3, for example.
    await expect(quiz.locator('.position')).not.toHaveText(position!);
  }
  await quiz.getByText('提交', { exact: true }).click();
}
