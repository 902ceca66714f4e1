/*
 * Shows a parcel and the points it has passed. What the page's parameters tell is drawn at once,
 * and `lookUp` draws it again with the answer of the lookup service. Without a parcel number there
 * is no lookup, only a toast.
 */
import { $, Dates, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, draw, rowsOf, text } from 'kit';
import { offerRetry } from '../../../_loading';

const { params } = device.page;
const logistics_no = text(params, 'logistics_no');

/** The lookup service isn't the brand's. So it gets no session, but a token made with the key that it has issued. */
async function askService(): Promise<ServerRecord> {
  const { courier_url, courier_key = '' } = VekApi.appConfig();
  if (!courier_url) return {};
  const time = Math.floor(Date.now() / 1000);
  const query = { com: '', nu: logistics_no, time };
  // Names and values are joined in the order in which `query` lists them: number "AB1" at time 100
  // contributes "nuAB1time100". Reordering the fields would change the token.
  const signed = Object.entries(query).flat().join('');
  const token = VekApi.MD5(signed + courier_key);
  const { _s_: reply } = await VekApi.get(`${courier_url}/api/getkuaidismart`, { ...query, token }, null, null, null, 'json');
  return reply ?? {};
}

function drawParcel(found: ServerRecord = {}): void {
  // Before the lookup, and when it finds no company, the name from the parameters is shown.
  const company = text(found, 'com_CN', 'companytype', 'com') || text(params, 'logistics_name');
  draw('.parcel', 'parcel', { ...Vek.getJson(params.linkinfo), company, logistics_no });
}

function pointFields(point: ServerRecord): ServerRecord {
  const time = Dates.getDate(text(point, 'time'));
  return { day: time && Dates.format(time, 'yyyy.MM.dd'), hour: time && Dates.format(time, 'HH:mm') };
}

/** Where a parcel is. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    drawParcel();
    if (logistics_no) void page.lookUp();
    else void VekApiUI.showToast('物流单号不能为空');
  },

  async lookUp() {
    const reply = await covered(askService());
    const found = Vek.getJson(reply.data);
    const points = rowsOf(found.data);
    drawParcel(found);
    $('.trace').parent().removeClass('dn');
    // Returns here when there are points, so the retry and the toast are left for an empty answer.
    if (points.length) return void draw('.trace', 'point', points, pointFields);
    offerRetry('.trace', '暂无物流信息，点击重试', page.lookUp, false);
    void VekApiUI.showToast(text(reply, 'errmsg') || '抱歉，没有查到相关信息，请检查单号是否正确');
  },

  call: (receiver: ServerRecord) => void VekApiUI.openPhone(text(receiver, 'link_tel')),
});
