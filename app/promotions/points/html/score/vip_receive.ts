/*
 * Shows a member's points with the offers open to her, and books a claim when the clerk taps one.
 * The member must be known first, because her id and store are part of the services' addresses.
 * After a claim the row's count is lowered on the page, while the points are read from the server
 * again.
 */
import { $, Brel, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, dayOf, figure, list, type List, number, onDoubt, save, text } from 'kit';
import { showMemberPoints } from '../../../_memberPoints';

const path = 'mira-service-bills/api/bills/vip/vipintegralgetactivity';
const content_type = 'application/json';

let member: ServerRecord | undefined;
let schemes: List<ServerRecord> | undefined;

/**
 * Worked out at each call, since `member` is set only in `ready`. Her own store comes first, and
 * the user's store serves where the record names none.
 */
const memberKeys = () => ({
  vipId: text(member, 'vip_id'),
  receiveDepot: text(member, 'department_id') || VekApi.getLoginUser().DEPARTID,
});
/** The end of the services' addresses, which holds both ids too. */
const address = () => `${memberKeys().vipId}/${memberKeys().receiveDepot}`;

/** The points that a member can collect in the store. Each offer can be used a number of times. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const { vip_info, vip_id } = device.page.params;
    member = Vek.getJson(vip_info);
    // A record handed over with an id is used as it is, and only otherwise is the member loaded.
    if (!text(member, 'vip_id')) await page.loadMember(vip_id);
    if (!text(member, 'vip_id')) {
      await VekApiUI.showToast('获取会员信息失败');
      return device.windows.close();
    }
    showMemberPoints('.member', member!);
    page.showSchemes();
    onDoubt(page.refreshPoints);
  },

  // Tells whether she was found. If not, `member` keeps its old record, so that its id still
  // serves for later calls.
  async loadMember(vip_id: string) {
    const found = await covered(Brel.vip.getVipInfoV3({ vip_id }));
    const isFound = Boolean(text(found, 'vip_id'));
    if (isFound) member = found as ServerRecord;
    return isFound;
  },

  showSchemes() {
    schemes = list({
      service: `${path}/query/schema/${address()}`,
      query: { ...memberKeys(), method_type: 'GET', content_type },
      empty: '暂无数据，点击重试',
      fields: (scheme) => {
        const left = number(scheme, 'receive_num');
        return {
          points: figure(number(scheme, 'receive_point')),
          left,
          // Some offers have no end.
          period: ['scheme_begdate', 'scheme_enddate']
            .map((name) => dayOf(text(scheme, name)))
            .filter(Boolean)
            .join(' ~ '),
          state: left < 1 ? 'disabled' : '',
        };
      },
      loaded: ({ list: place }) =>
        void $(place)
          .children('.nodata')
          .on('click', () => schemes?.reload()),
    });
  },

  async onReceive(scheme: ServerRecord, button: HTMLElement) {
    // The row is disabled only by a class, which doesn't stop taps by itself.
    if (button.matches('.disabled')) return;
    const scheme_id = text(scheme, 'scheme_id');
    const claimed = await save({
      service: `${path}/generate/${scheme_id}/${address()}`,
      params: { ...memberKeys(), scheme_id, content_type },
      done: '积分领取成功',
      // "Bills:今日已领取" becomes "领取失败：今日已领取".
      failed: (reason) => `领取失败：${reason.replace('Bills:', '')}`,
    });
    if (!claimed) return;
    // With 1 use left the count becomes 0, for which `fields` gives the state `disabled`.
    schemes?.update(scheme, { receive_num: number(scheme, 'receive_num') - 1 });
    await page.refreshPoints();
  },

  async refreshPoints() {
    const isKnown = await page.loadMember(text(member, 'vip_id'));
    // If reading fails, the old balance may be out of date, so the points are blanked under both
    // spellings of the field and the other data stay.
    showMemberPoints('.member', isKnown ? member! : { ...member, VIP_SCORE: '', vip_score: '' });
  },
});
