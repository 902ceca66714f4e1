import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, keepOpen, request, text } from 'kit';

/** The server's code for exchanging points for coupons, which members may have to confirm. */
const operation = 1002;

/** The codes for the messages that the server sends to the member: an SMS code, or a notice after the exchange. */
export const messages = { code: 0, notice: 1 };

const ofMember = (member: ServerRecord) => ({
  depot_id: VekApi.getLoginUser().DEPARTID,
  vip_id: text(member, 'VIP_ID'),
});

/**
 * Asks whether members of this store have to confirm with an SMS code. Answers the reply's status, or the reason why there is
 * none.
 */
const askForCode = (member: ServerRecord): Promise<[status: number, failure: string]> =>
  // The window stays open during the request: if the clerk left, she would think that the exchange was done.
  keepOpen(
    () =>
      new Promise((done) => {
        void VekApi.invokeOld('BC85', { ...ofMember(member), p0755_id: operation }, (reply, { unanswered }) =>
          done([Number(reply.status), unanswered ? reply.msg || '没有收到答复，请重试' : '']),
        );
      }),
  );

/** Whether the exchange may go on: the store needs no SMS code, or the member has given the right one. */
export async function isConfirmed(member: ServerRecord): Promise<boolean> {
  const [status, failure] = await covered(askForCode(member));
  if (failure) {
    void VekApiUI.showToast(failure);
    return false;
  }
  // For stores that need no SMS code the server refuses the request. Any other reply means that a code is needed.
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
