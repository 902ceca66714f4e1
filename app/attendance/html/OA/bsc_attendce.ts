import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, number, onDoubt, onNewDay, onPull, request, rowsOf, save, text } from 'kit';
import { answerOfToday, confirmClock, createClockTabs } from '../../_clocking';
import { firstDate } from '../../_days';
import { createOfficeMonth } from '../../_officeMonth';
import { _distance_ } from '../../_officeRows';
import { officeService } from '../../_services';
import { userId } from '../../_user';
import { createClockButtons } from '../../shared/clockButtons';
import { createClockCard } from '../../shared/clockCard';

type OfficeInfo = ServerRecord;

/** The clocks in the order of their `clock_type`. */
const clockNames = ['上班', '下班'];
let office: OfficeInfo | undefined;

const buttons = createClockButtons(clockNames, (name) => page.onSign(name));
const calendar = createOfficeMonth(userId);
const card = createClockCard({
  limit: _distance_,
  beyond: '需录入打卡原因',
  service: `${officeService}.QueryOfficeInfoService`,
  params: { user_id: userId },
  failure: '当前用户暂未配置办事处,获取办事处信息失败',
  address: ['办事处地址：', 'office_add'],
  onNoPosition: () => device.dialogs.alert({ title: '', text: '暂未配置办事处坐标,获取位置偏差失败', button: '知道了' }),
  onSite(site) {
    office = site;
    $('.office-name').text(text(office, 'office_name'));
    buttons.report([text(office, 'start_sign_time'), text(office, 'end_sign_time')]);
  },
});

/** Asks why the user clocks away from the office. Undefined when he gives no reason, or when the reasons can't be read. */
async function askReason(): Promise<string | undefined> {
  const known = await covered(request(`${officeService}.QueryOfficeSignReasonListService`, { query_search: '', type: 1 }));
  if (!known.success) return void VekApiUI.showToast(`获取打卡原因失败${known.msg}`);
  const name = 'bsc_reasons';
  const answer = await VekApiUI.ask({
    url: 'html/UI/select_ui',
    name,
    eventName: `${name}_onGlobalEvent_Validation`,
    params: {
      textTitle: '打卡原因',
      textData: rowsOf(known.data).map((row) => ({ dict_code: text(row, 'REASON'), dict_name: text(row, 'REASON') })),
      textDefault: '',
      valueName: 'dict_code',
      valueTextName: 'dict_name',
      modalOpacity: 0.5,
      inputVal: '',
      inputPlaceholder: '输入其他原因(1-15字)',
      inputMaxLength: 15,
    },
  });
  const reason = text(answer, 'inputVal') || text(answer?.value, 'dict_name');
  return reason || void VekApiUI.showToast(`打卡距离大于${_distance_}米,必须填写打卡原因`);
}

/** Here the people of a branch office clock their working day. They can do so anywhere if they give a reason. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    createClockTabs('上下班打卡', () => calendar.refresh());
    void card.doGetDepotInfo();
    void calendar.setDays(firstDate());
    onPull(() => {
      void card.doGetDepotInfo();
      void calendar.refresh();
    });
    // They come back once the server has told which clocks there are.
    onDoubt(buttons.forget);
    onNewDay(buttons.forget);
  },

  async onSign(name: string): Promise<void> {
    if ((await card.findDistance()) === undefined || buttons.isSpent(name)) return;
    // This distance is exact to the centimetre. The card shows it rounded.
    if (number(office, 'distances') > _distance_) {
      const reason = await answerOfToday(askReason);
      if (reason) await page.addSign(name, reason);
    } else if (await confirmClock(name)) await page.addSign(name, '');
  },

  async addSign(name: string, reason: string): Promise<void> {
    const position = await covered(card.doGetLocation());
    if (!position) return;
    const { lon: loc_x, lat: loc_y, address: locate } = position;
    const office_id = text(office, 'office_id');
    const clock_type = clockNames.indexOf(name);
    const saved = await save({
      service: `${officeService}.AddOfficeSignService`,
      params: { office_id, user_id: userId, clock_type, loc_x, loc_y, locate, reason },
      failed: '打卡失败',
      repeatable: true,
    });
    if (!text(saved, 'data')) return;
    buttons.spend(name);
    void card.doGetDepotInfo();
    calendar.renewThisMonth();
  },
});
