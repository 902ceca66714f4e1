import { VekApiUI } from 'core';
import { request } from 'kit';
import { chosenAfter, markChosen, type Question } from './_questions';

export interface ChoiceSaver {
  /** Marks the tapped option at once, and sends the choice, with earlier ones that aren't saved yet. */
  choose(question: Question, optionId: string, element: HTMLElement): void;
  /** Waits until all choices are sent, and answers whether the server has saved them. */
  settle(): Promise<boolean>;
}

/** The server's state of a question. */
interface Kept {
  element: HTMLElement;
  /** Whether the server has each option as chosen; undefined if its answer got lost. */
  options: Map<string, boolean | undefined>;
  running?: Promise<boolean>;
}

/**
 * Saves each choice in a test at once. The requests of a question run one after the other, so that the server ends with the
 * choice that is marked. If the server refuses a choice, its mark is taken back. `refused` then reads the test again, as it
 * may have changed on another phone.
 */
export function saveChoices(services: string, recordId: string, refused: () => unknown): ChoiceSaver {
  const questions = new Map<Question, Kept>();

  /** Notes the server's state of a question, before the first change of its marks. */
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
      // If the user has changed the choice meanwhile, its failure doesn't matter.
      if (success || option.isChosen !== isChosen) continue;
      void VekApiUI.showToast(msg || '保存答案失败');
      // The mark stays. The next choice or the submission sends it again.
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
