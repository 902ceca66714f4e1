/*
 * Shows one scheme and the clerk's own results, which are read independently of each other, and
 * lets her share the scheme on WeChat. Reading the scheme fills the variable that share needs; a
 * completed share is then counted on the server, and the list is told to refresh.
 */
import { $, definePage, getFileServerURL, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, money, oneAtATime, record, richText, save, text } from 'kit';
import { describeScheme } from '../../../_scheme';
import { depotId, endsOf, path, userId, userName } from '../../../_services';

/**
 * The period comes from the window that opened this page, so the results can be asked for without
 * waiting for the scheme.
 */
const { scheme_id, date } = device.page.params;

/** Set once the scheme has been read. Before that the clerk can't share it. */
let scheme: ServerRecord | undefined;

/**
 * Puts the name of the section before a failure's message, since two requests run at once and the
 * user must see which one failed.
 */
const reasoned = (about: string, service: string) => async (params: ServerRecord) => {
  const result = await VekApi.microservice(service, params);
  return result.success ? result : { ...result, msg: `${about}${result.error || result.msg}` };
};

/** One scheme with its rules, and what it has brought the clerk. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.activityMsg();
    page.myResults();
  },

  activityMsg() {
    record({
      service: reasoned('活动信息', `${path}/query/${scheme_id}`),
      query: { method_type: 'GET' },
      at: '.scheme',
      row: 'scheme',
      fields: describeScheme,
      loaded(found) {
        scheme = found;
        const award = text(found, 'award_desc');
        // Without rules the whole section is hidden.
        $('.awards').toggleClass('dn', !award);
        $('.award').html(richText(award, 'uri'));
      },
    });
  },

  myResults() {
    record({
      service: reasoned('我的成绩', `${path}/query/analysis/rank/depot`),
      query: { depotId, schemeId: scheme_id, userId, ...endsOf(date), type: '0', orderType: 'desc' },
      at: '.results',
      row: 'results',
      fields: (own) => ({ sums: money(text(own, 'saleSums')) }),
    });
  },

  onPiHang: () =>
    VekApiUI.openWindow('base', 'vip_sotr', {
      title: '会员拉新排名',
      content: 'html/vip/pull/vip_sort',
      date,
      schemeId: scheme_id,
    }),

  share: oneAtATime(async () => {
    // Until the scheme and the file server's address are there, a tap does nothing.
    if (!scheme || !(await getFileServerURL())) return;
    const shop = await covered(VekApi.getWechatShop({ ...scheme, depotId, userId, userName }));
    if (!shop) return;
    if (!text(shop, 'wechat_vipurl'))
      return void VekApiUI.showToast(
        '当前店铺尚未配置店铺分组，或所在店铺分组尚未配置关注渠道，或尚未配置公众号档案（微会员地址）',
      );
    // URLSearchParams escapes the values, and a missing store or clerk id becomes an empty text
    // instead of "undefined".
    const query = new URLSearchParams({
      appid: text(shop, 'pubaccount_id'),
      c: 'entry',
      m: 'mycard',
      do: 'mobile',
      r: 'member.kelocoupon.share',
      scheme_id: text(scheme, 'scheme_id'),
      depot_id: depotId ?? '',
      clerk_id: userId ?? '',
    });
    const shared = await VekApiUI.doWxShare({
      title: `${userName}的分享`,
      description: text(scheme, 'scheme_remark'),
      contentUrl: `${text(shop, 'wechat_vipurl')}/app/index.php?${query}`,
      thumb: VekApi.getImage(text(scheme, 'cover_img'), 'attachment'),
      shareType: 'webpage',
      hideCopy: true,
    });
    // A share that didn't go through is not counted.
    if (!shared) return;
    void VekApiUI.showToast('分享成功', 3000);
    await page.shareNum();
  }),

  async shareNum() {
    const counted = await save({
      service: `${path}/save/share/wechat`,
      params: { clerk_id: userId, department_id: depotId, scheme_id },
      failed: '分享次数没有记录',
      repeatable: true,
      close: true,
    });
    // Sent only when the server has counted the share, so a refusal doesn't make the list read
    // again.
    if (counted) VekApiUI.sendEvent('refresh');
  },
});
