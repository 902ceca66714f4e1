import { basePage, changePage, VekApiUI } from 'core';
import { save } from 'kit';
import type { page } from './choose_sms_template';

const { type, is_index_vip, index_vip_filter, selectAll, selectAllNum } = device.page.params;

/**
 * In the member tab, this edition sends messages to several members by the company's own number, and the server keeps the log.
 */
const base = basePage<typeof page>();

changePage<typeof base>({
  isLogged: () => type === 'sms' || base.isLogged(),

  async doSendSms(numbers, log, members) {
    if (String(is_index_vip) !== '1' || numbers.length < 2) return base.doSendSms(numbers, log, members);
    const count = String(selectAll) === '1' ? Number(selectAllNum) : numbers.length;
    const msg = `将要使用短信平台给所选${count}位会员发送短信，是否确认发送？`;
    const batch = { ...index_vip_filter, selectAll, vipIds: members.join(), sms: log.maintain_content };
    const sent = await save({
      service: 'mira-service-mobile/api/mobile/vipsms/send/message',
      params: batch,
      confirm: { msg, sureText: '发送' },
      failed: '短信发送失败',
      unsure: () => VekApiUI.alertPop({ msg: '没有收到答复，短信可能已经发出。请先向会员确认，以免重复发送。' }),
    });
    if (sent) VekApiUI.answer(batch);
  },
});
