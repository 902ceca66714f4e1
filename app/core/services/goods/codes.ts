import { answer } from '../../runtime/callbacks';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { getPosBillID } from '../cashier/openBill';

/** The meaning of a typed or scanned code. */
interface CodeMeaning {
  /** The id of the SKU or style; "" when the code is unknown. */
  id: string;
  /** 0 a SKU, 1 a style. */
  type: 0 | 1 | '';
  msg?: string;
}

const known = new Map<string, CodeMeaning>();

/** Asks the server for a code's meaning, once for each known code. After a refusal there is only the server's message. */
export async function readCode(code: string): Promise<CodeMeaning | { refused: string }> {
  const found = known.get(code);
  if (found) return found;
  const { status, msg, obj } = await VekApi.invokeOld('B384', { code });
  if (!(Number(status) >= 1)) return { refused: msg };
  const record = VekApi.getJson(obj);
  const id = String(VekApi.getVal(record, 'V_STYLE_ID', '1') ?? '');
  const type = { 0: 0, 1: 1 }[String(VekApi.getVal(record, 'V_TYPE', '1'))] as 0 | 1 | undefined;
  const meaning = { id, type: type ?? '' } as const;
  // A page that got the id from a scanner looks up that id next, so it is kept too.
  if (id) known.set(code, meaning).set(id, meaning);
  return { ...meaning, msg };
}

/**
 * Records on a bill by which code its goods were added, as single pieces may have codes of their own. The call doesn't
 * wait for an answer.
 */
export const registerCode = (bill_id: string, barcode: string, clothing_id: string): void =>
  void VekApi.invokeOld('BC8G', { bill_id, barcode, clothing_id, returned: 0 });

/**
 * Records the code on the open bill. The server is asked for that bill, because the known one may have been settled on
 * another phone.
 */
export const registerOnOpenBill = (code: string, id: string): void =>
  void getPosBillID((bill) => registerCode(bill, code, id), true);

type Found = (code: string, id: string, type: 0 | 1 | '', msg?: string) => unknown;

/** Finds the SKU or style of a code. With `register` the code is noted on the open bill. A failure is shown, or goes to `fail`. */
export async function getStyleOrClothingByCode(
  code: string,
  callback?: Found | null,
  register?: boolean | string | number,
  fail?: (() => unknown) | null,
): Promise<CodeMeaning | undefined> {
  const meaning = await readCode(code);
  if ('refused' in meaning) {
    if (fail) answer(fail);
    else void VekApiUI.showToast(meaning.refused);
    return undefined;
  }
  const { id, type, msg } = meaning;
  if (register && id) registerOnOpenBill(code, id);
  answer(callback, code, id, type, msg);
  return meaning;
}
