import { VekApiUI } from 'core';
import { request } from 'kit';
import { chosenAfter, markChosen, type Question } from './_questions';

export interface ChoiceSaver {
  /** Marks the tapped option at once, and tells the server, with all that it hasn't answered before. */
  choose(question: Question, optionId: string, element: HTMLElement): void;
  /** Ends when the server has been told all that is marked, and answers whether it took it. */
  settle(): Promise<boolean>;
}

/** What the server holds of a question. */
interface Kept {
  element: HTMLElement;
  /** For each option whether it is kept as chosen; undefined when an answer got lost. */
  options: Map<string, boolean | undefined>;
  running?: Promise<boolean>;
}

/**
 * Saves each choice of a test as it is made. The requests of a question go in turn, so that the server ends with what is
 * marked; where it refuses one, the marks go back to what it had. It may have more by now, from another phone: `refused` is
 * to find out.
 */
export function saveChoices(services: string, recordId: string, refused: () => unknown): ChoiceSaver {
  const questions = new Map<Question, Kept>();

  /** Called before its first mark changes. */
  function note(question: Question, element: HTMLElement): void {
    if (questions.has(question)) return;
    questions.set(question, { element, options: new Map(question.options.map(({ id, isChosen }) => [id, isChosen])) });
  }

  async function bring(question: Question, { element, options }: Kept): Promise<boolean> {
    const differs = (isChosen: boolean) =>
      question.options.find((one) => one.isChosen === isChosen && options.get(one.id) !== isChosen);
    for (let option = differs(false) ?? differs(true); option; option = differs(false) ?? differs(true)) {
      const { id: optionId, isChosen } = option;
      const service = `${services}/${isChosen ? 'save' : 'delete'}/answer`;
      const { success, msg, unanswered } = await request(service, { optionId, questionId: question.id, recordId });
      if (success || unanswered) options.set(optionId, success ? isChosen : undefined);
      // Nobody misses a choice that he has changed meanwhile.
      if (success || option.isChosen !== isChosen) continue;
      void VekApiUI.showToast(msg || '保存答案失败');
      // The mark stays, and is sent once more with the next choice or the submission.
      if (unanswered) return false;
      const kept = question.options.flatMap(({ id }) => (options.get(id) ? id : []));
      markChosen(question, element, kept);
      refused();
      return false;
    }
    return true;
  }

  function save(question: Question, kept: Kept): Promise<boolean> {
    kept.running ??= bring(question, kept).finally(() => (kept.running = undefined));
    return kept.running;
  }

  async function settle(): Promise<boolean> {
    const results = await Promise.all([...questions].map(([question, kept]) => save(question, kept)));
    return results.every(Boolean);
  }

  return {
    choose(question, optionId, element) {
      note(question, element);
      markChosen(question, element, chosenAfter(question, optionId));
      void settle();
    },
    settle,
  };
}
