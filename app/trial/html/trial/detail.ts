import { definePage, VekApi, VekApiUI } from 'core';
import { money, number, record, save, text } from 'kit';

const { vip_id } = device.page.params;
const services = 'keloBrelService.service_collection';

let member: ReturnType<typeof record>;

/** An example of a detail page with everything that such pages have. Open it with `rightBtnText: '关注'`. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    member = record({
      service: `${services}.CollectionQueryTwoService`,
      query: { vip_id },
      fields: (found) => ({
        spent: money(number(found, 'vip_retail_sums')),
        following: text(found, 'ISCONCERN') === '0' ? '已关注' : '未关注',
      }),
    });
    VekApiUI.addEventCallback('onModifyVipSex', () => member.reload());
  },

  /** Called after a tap on the button in the window's header. */
  async onRightBtnClick() {
    const params = { vip_id, user_id: VekApi.getLoginUser().USERID, data_state: '0' };
    if (!(await save({ service: `${services}.UpdateAttentionService`, params, confirm: '确定关注该会员？', done: '关注成功' })))
      return;
    // Makes lists of members load anew.
    VekApiUI.sendEvent('upImg', {});
    await member.reload();
  },
});
