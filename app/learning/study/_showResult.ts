import { VekApiUI } from 'core';

interface QuizResult {
  hasPassed: boolean;
  /** The page for the result; `figures` are its parameters. */
  page: string;
  figures: Record<string, unknown>;
}

/** Shows the result of a quiz. Answers false if the user goes back to the material: the page then closes by itself. */
export async function showResult({ hasPassed, page: url, figures }: QuizResult): Promise<boolean> {
  const eventName = hasPassed ? 'task_pass' : 'task_fail';
  return (await VekApiUI.ask({ url, name: 'warning_pop', eventName, params: figures })) !== undefined;
}
