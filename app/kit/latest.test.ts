/*
 * Asks three questions before any is answered, then answers the second, the third and last the
 * first, so that a late answer meets a newer one.
 */
import { expect, test } from '../../tools/testing';
import { latest } from './latest';

test('only the answer to the latest question counts, in whatever order the answers come', async () => {
  const answers: ((answer: string) => void)[] = [];
  const ask = latest(
    (question: string) => new Promise<string>((resolve) => answers.push((answer) => resolve(question + answer))),
  );
  const asked = ['a', 'b', 'c'].map(ask);
  for (const at of [1, 2, 0]) answers[at]!('!');
  expect(await Promise.all(asked)).toEqual([undefined, undefined, 'c!']);
});
