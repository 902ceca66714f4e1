import { VekApiUI } from 'core';

interface QuizResult {
  hasPassed: boolean;
  /** The page that shows it, and its figures. */
  page: string;
  figures: Record<string, unknown>;
}

/** Shows how it went. Answers false when the person goes on studying, and the page closes by itself. */
export async function showResult({ hasPassed, page: url, figures }: QuizResult): Promise<boolean> {
  const eventName = hasPassed ? 'task_pass' : 'task_fail';
  return (await VekApiUI.ask({ url, name: 'warning_pop', eventName, params: figures })) !== undefined;
}
