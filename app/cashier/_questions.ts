import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** Lets the clerk choose one of the server's rows. The two names are the fields that hold a row's value and its text. */
export async function chooseRow(
  textTitle: string,
  textData: ServerRecord[],
  [valueName, valueTextName]: [string, string],
  textDefault: string,
  more?: object,
): Promise<{ id: string; name: string } | undefined> {
  const answer = await VekApiUI.showMiddleMenu({
    textTitle,
    textData,
    valueName,
    valueTextName,
    textDefault,
    modalOpacity: 0.5,
    ...more,
  });
  const name = text(answer?.value, valueTextName);
  return name ? { id: text(answer?.value, valueName), name } : undefined;
}

/** The event by which a pop-up of this name sends its answer. */
export const answerOf = (name: string): string => `${name}_onGlobalEvent_Validation`;

/** Asks a pop-up that doesn't close itself, and closes it once it has answered. */
export async function askAndClose<T>(question: Parameters<typeof VekApiUI.ask>[0] & { name: string }): Promise<T | undefined> {
  const answer = await VekApiUI.ask<T>(question);
  if (answer !== undefined) device.windows.closeFrame(question.name);
  return answer;
}
