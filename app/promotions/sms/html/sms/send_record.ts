import { definePage, getClerkID, html, type Markup, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, request, shortTime, text } from 'kit';
import { mobileApi } from '../../_receivers';

/** Room for faces on the narrowest phones. */
const places = 8;

/** The first of those who got it. */
function faces(members: ServerRecord[]): Markup {
  if (!members.length) return html`<span>无数据</span>`;
  // Where they are more, the last place tells how many.
  const inView = members.length > places ? places - 1 : places;
  const images = members
    .slice(0, inView)
    .map(
      (member) =>
        html`<img isload="0" loadsrc="${text(member, 'VIP_PHOTO')}" img_type="vip" type="0" sex="${text(member, 'VIP_SEX')}" alt="">`,
    );
  return html`${images}${members.length > inView && html`<span>+${members.length - inView}</span>`}`;
}

/** The messages that the user has sent to many members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      async service(params) {
        const user_id = getClerkID();
        if (!user_id) return { success: false, msg: '获取导购编号失败', data: '' };
        return request(`${mobileApi}/Mobile_Output_MsgRecord`, { ...params, user_id });
      },
      pageSize: 10,
      // These pages count from 0.
      query: ({ page: number, size: pagesize }) => ({ pageindex: number - 1, pagesize }),
      fields(message) {
        const given = Vek.getVal(message, 'SubList', true);
        const members: ServerRecord[] = Array.isArray(given) ? given : [];
        return {
          content: text(message, 'MSG_CONTENT', 'temp_content'),
          date: shortTime(text(message, 'SEND_DATE')),
          count: members.length,
          faces: faces(members),
        };
      },
    });
  },

  viewAllVip: (message: ServerRecord) =>
    VekApiUI.openWindow('base', 'send_record_vips', {
      title: '短信群发会员',
      content: 'html/sms/send_record_vips',
      msg_id: text(message, 'MSG_ID'),
    }),
});
