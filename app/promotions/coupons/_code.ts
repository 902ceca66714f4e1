import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, keepOpen, request, text } from 'kit';

/** The exchange of points for coupons, among the operations that a member may have to confirm. */
const operation = 1002;

/** What the server writes to the member. */
export const messages = { code: 0, notice: 1 };

const ofMember = (member: ServerRecord) => ({
  depot_id: VekApi.getLoginUser().DEPARTID,
  vip_id: text(member, 'VIP_ID'),
});

/** Whether the store asks for a code: the answer's status, or why there is no answer. */
export const askForCode = (member: ServerRecord): Promise<[status: number, failure: string]> =>
  // Who left now would take it for exchanged.
  keepOpen(
    () =>
      new Promise((done) => {
        void VekApi.invokeOld('BC85', { ...ofMember(member), p0755_id: operation }, (reply, { unanswered }) =>
          done([Number(reply.status), unanswered ? reply.msg || '没有收到答复，请重试' : '']),
        );
      }),
  );

/** True when the exchange may go on: the store asks for no code, or the member has told hers. */
export async function isConfirmed(member: ServerRecord, rule: ReturnType<typeof askForCode>): Promise<boolean> {
  const [status, failure] = await covered(rule);
  if (failure) {
    void VekApiUI.showToast(failure);
    return false;
  }
  // Stores that ask for no code refuse the question. An answer that says neither is no reason to do without one.
  if (status < 1) return true;

  const mobile = text(member, 'vip_mobile');
  if (!mobile) {
    void VekApiUI.showToast('会员没有手机号，无法发送短信验证，不能兑换');
    return false;
  }
  const [name, now] = [`${device.page.window}_sms`, Date.now()];
  const doSendCode = `${name}_doSendCode_${now}`;
  void VekApiUI.addEventCallback(doSendCode, () => {
    void request('BC4Y', { ...ofMember(member), exchanhe_id: 0, op_type: messages.code });
    VekApiUI.sendEvent(`On${doSendCode}Done`);
  });
  const params = { doSendCode, depot_id: ofMember(member).depot_id, mobile, send: '1' };
  const question = { url: 'html/UI/sms_validation', name, eventName: `${name}_eventName_${now}`, params };
  return (await VekApiUI.ask(question)) === true;
}
