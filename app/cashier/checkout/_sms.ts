import { VekApiUI } from 'core';
import { mode } from '../_mode';
import { answerOf } from '../_questions';
import { ofBill } from '../_sale';

/** Asks for a code that was sent by SMS. True once the server has accepted the code; undefined when the clerk has given up. */
export async function confirmBySms(name: string, params: object): Promise<true | undefined> {
  const question = { url: `${mode.folder}/sms_validation`, name, eventName: answerOf(name), params: { ...ofBill(), ...params } };
  return (await VekApiUI.ask(question)) === true || undefined;
}
