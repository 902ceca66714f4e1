/*
 * Supplies the pages of this folder with what they need to be opened in a tour: titles, users, an
 * edition or parameters. A page has one opening or a list of them, and parameters are either fixed
 * or worked out from the tour's records.
 */
import type { Openings, Records } from '../../tools/tour';

/**
 * Takes the last three notifications, or fewer if there aren't three, and renames their fields.
 */
const notices = (db: Records) => ({
  msgs: db.notifications.slice(-3).map(({ id, title, text, kindName, kind, refId }) => ({
    msg_id: id,
    msg_title: title,
    msg_remark: text,
    type_name: kindName,
    push_type_code: kind,
    ref_id: refId,
  })),
});

const bills = {
  msgs: ['调货通知 DB2506120018 等您发货', '全渠道订单 QD2506130007 已被顾客取消'].map((msg_content, at) => ({
    msg_id: String(at),
    msg_content,
    msg_type: 0,
  })),
};

export const openings: Openings = {
  'html/index_task': [
    { title: '任务' },
    { name: 'manager', title: '任务', user: 'manager' },
    { name: 'office', title: '任务', user: 'office' },
  ],
  'html/index_msg': { title: '消息', edition: 'hux' },
  'html/user/medal/msg_remind': [
    { title: '消息提醒', user: 'manager' },
    {
      name: 'managing',
      title: '消息提醒',
      user: 'manager',
      run: () => (window as any).core.Vek.eval('onRightBtnClick')({ val: '管理' }),
    },
  ],
  'html/browsers/homeNotifyMsg': { params: notices },
  'html/browsers/msgs': { params: bills },
};
