import { definePage, getClerkID, html, type Markup, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, request, shortTime, text } from 'kit';
import { mobileApi } from '../../_receivers';

/** The number of photos that fit beside each other on the narrowest phones. */
const places = 8;

/** The photos of the first members who got the message. */
function faces(members: ServerRecord[]): Markup {
  if (!members.length) return html`<span>无数据</span>`;
  // If there are more members than places, the last place shows the number of the others.
  const inView = members.length > places ? places - 1 : places;
  const images = members
    .slice(0, inView)
    .map(
      (member) =>
        html`<img isload="0" loadsrc="${text(member, 'VIP_PHOTO')}" img_type="vip" type="0" sex="${text(member, 'VIP_SEX')}" alt="">`,
    );
  return html`${images}${members.length > inView && html`<span>+${members.length - inView}</span>`}`;
}

/** The group messages that the user has sent. */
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
      // The service counts its pages from 0.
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
