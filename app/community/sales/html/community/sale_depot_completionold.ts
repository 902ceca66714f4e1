import { $, definePage, html, selectText, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  draw,
  failureBlock,
  form,
  mayLeave,
  number,
  oneAtATime,
  oneOrMany,
  recordOf,
  request,
  rowsOf,
  save,
  text,
  today,
} from 'kit';
import { oneLine, refreshCircle, rivalAmounts, rivalFields, shareReport, showReport } from '../../_report';

const { DEPARTID: ownStore, USERNAME: create_name = '' } = VekApi.getLoginUser();
const storeId = String(device.page.params.depot_id || ownStore);
/** The day on which the page was opened: a manager who writes past midnight still reports that day. */
const date = today();
const figures = 'com.kelo.app.service.report';

/** The competing brands, with the fields of the server's rows. */
let rivals: ServerRecord[] = [];
/** The id of the report once it is sent. From then on it can only be shared. */
let sentId = '';

const offer = html`<h3>提交成功</h3><p>分享：用户分享店铺日报后，所有店铺用户可在销售圈中查看到，请问是否确定分享！</p>`;

/** The page on which a store's manager writes the daily report. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const asked = { depot_id: storeId, date };
    showReport({
      storeId,
      date,
      day: [`${figures}.QueryReportDayService`, asked],
      clerks: [`${figures}.QueryClerkSaleTopService`, asked],
      styles: ['com.kelo.kav.app.service.finishing_rate.DepSalesClothingService', { dep_id: storeId, date }],
    });
    draw('.traffic', 'traffic');
    $('.adding').removeClass('dn');
    // The icon in the header alone is easily missed.
    $('.foot-bar').append(html`<button type="button" class="btn primary sending" tap="onRightBtnClick">发送</button>`);
    $('.rivals, .traffic').on('focusin', 'input', selectText);
    page.bangBank([]);
    void page.loadTraffic();
  },

  /** Fills in the number of customers counted at the door, unless the manager has typed a number already. */
  async loadTraffic() {
    $('.trouble').remove();
    const result = await request('com.kelo.kav.app.service.dress.QueryEnterSumAndDeptNameService', { deptId: ownStore });
    if (!result.success) {
      const trouble = { msg: result.msg || '获取数据失败' };
      return void failureBlock('load-more trouble', trouble, page.loadTraffic).prependTo('.traffic');
    }
    const found = recordOf(result.data);
    $('.store').text(text(found, 'deptName'));
    for (const [name, counted] of [
      ['jd_nums', 'enterSum'],
      ['sc_nums', 'fittingCount'],
    ] as const)
      if (!form.value(name)) form.fill(name, text(found, counted));
  },

  /** Shows these competing brands, and keeps the typed amounts. */
  bangBank(shown: ServerRecord[]) {
    rivalAmounts().forEach((amount, at) => (rivals[at]!.day_sums = amount));
    rivals = shown;
    if (rivals.length)
      draw('.rivals', 'rival', rivals, (rival) => ({ ...rivalFields(rival), [sentId ? 'isSent' : 'isOpen']: 1 }));
    else $('.rivals').html(html`<div class="nodata">暂无数据</div>`);
  },

  checkBank: oneAtATime(async () => {
    VekApiUI.loader.show();
    const v1 = { property_table: 'P0980', dict_group_id: '1004', property_field: 'BRAND_ID' };
    const found = await request('miraBillsService.archives.QueryDictService', { v1 });
    if (!found.success) return void VekApiUI.showToast(found.msg || '获取品牌失败');
    const brands = rowsOf(found).map((brand) => ({
      code: text(brand, 'DICT_CODE'),
      name: text(brand, 'DICT_NAME', 'DICT_CODE'),
    }));
    const menu = { textTitle: '请选择品牌', textData: brands, valueName: 'code', valueTextName: 'name' };
    const chosen = (await VekApiUI.showMiddleMenu<(typeof brands)[0]>(menu))?.value;
    if (!chosen || rivals.some(({ brand_id }) => brand_id === chosen.code)) return;
    VekApiUI.loader.show();
    const sales = await request('com.kelo.service.comment.CompetitiveProductSurveyService', {
      department_id: ownStore,
      brand_id: chosen.code,
    });
    if (!sales.success) return void VekApiUI.showToast(sales.msg || '获取数据失败');
    // The manager can send the report while the brand's sales are loading. It then goes out without this brand.
    if (sentId) return;
    const [sold] = oneOrMany(sales.data);
    const amounts = { day_sums: number(sold, 'day_sums'), mon_sums: number(sold, 'mon_sums') };
    page.bangBank([...rivals, { brand_id: chosen.code, dict_group_name: chosen.name, ...amounts }]);
  }),

  delIcon: (removed: ServerRecord) => page.bangBank(rivals.filter((rival) => rival !== removed)),

  onKeyBackCall: () => mayLeave(!sentId && Boolean(form.value('mark') || form.value('ranking') || rivals.length)),

  /** The header's button stays within reach while the page is busy, so only one tap counts at a time. */
  onRightBtnClick: oneAtATime(async () => {
    if (sentId) await page.offerSharing();
    else await page.send();
  }),

  async send() {
    const amounts = rivalAmounts();
    const typed = Object.entries(form.values()).map(([name, value]) => [name, oneLine(value)]);
    const report: ServerRecord = {
      ...Object.fromEntries(typed),
      create_name,
      date_str: date,
      depot_id: ownStore,
      sequence: '',
      str: JSON.stringify(rivals.map(({ brand_id }, at) => ({ brand_id, day_sums: amounts[at] || '0' }))),
    };
    const sent = await save({
      service: 'com.kelo.app.service.comment.VQ_Depotday_RptAddService',
      params: report,
      confirm: { title: '提示', showHead: true, msg: '确定要发送日报?' },
      failed: '提交失败',
    });
    if (!sent) return;
    refreshCircle();
    sentId = text(recordOf(sent.data), 'sequence');
    if (sentId) {
      page.lock();
      return page.offerSharing();
    }
    void VekApiUI.showToast('提交成功');
    device.windows.close();
  },

  /** Locks the form: the report is sent, and further changes would reach nobody. */
  lock() {
    form.lock();
    $('.adding').addClass('dn');
    $('.sending').text('分享');
    page.bangBank(rivals);
  },

  async offerSharing() {
    if (await VekApiUI.popPanelPop({ html: offer, showHead: false, sureText: '分享' })) await shareReport(sentId, true);
    else device.windows.close();
  },
});
