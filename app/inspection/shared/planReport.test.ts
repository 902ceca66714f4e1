import type { Handler } from '../../../backoffice';
import { day } from '../../../backoffice/server/days';
import { expect, tapAgain, test } from '../../../tools/testing';

const detail = 'MiraBrelService.checkDepot.QueryCheckDepotReportDetailService';
const days = 'MiraBrelService.checkDepot.QueryManagerUserAndDepotDayService';

const item = (PLAN_DETAIL_ID: number, more: object) => ({
  PLAN_DETAIL_ID,
  ITEM_NAME: `项目${PLAN_DETAIL_ID}`,
  ITEM_REMARK: '标准',
  SCORE: 8,
  TOTAL_SCORE: 10,
  SCORE_RATE: 80,
  ...more,
});

test('a report in a calendar tells its score and what became of each item, and leads to what the store mended', async ({
  phone,
}) => {
  phone.answer(days, () => [{ DATE_TIME: day(), REPORT_IDS: '7,8' }]);
  const mend = phone.refuse(detail, '');
  const params = { department_id: '101', user_id: '3003', beg_date: day(), end_date: day(), report_type: '1' };
  const address = 'html/check_depot/new_user_repot_analysis';
  const page = await phone.open(address, { user: 'office', title: '巡店报告', params });
  await expect(page.getByText('暂无数据，点击重新获取')).toBeVisible();
  mend();
  const head = {
    TITLE: '日常巡检',
    IN_DATE: '不详',
    OUT_DATE: `${day()} 18:20:00`,
    rechCount: 0,
    IS_RECH: '0',
    RECH_FINISH_DATE: day(),
  };
  const results = [{ RESULT: 0 }, { RESULT: 1 }, { RESULT: 2 }, { RESULT: 3 }, { IS_SCORE: 0 }];
  const reply: Handler = ({ text }) => ({
    reportData: { ...head, SCORE: 45, TOTAL_SCORE: text('report_id') === '7' ? 50 : 0 },
    reportItemsData: [{ type_name: '陈列', checked_num: 5, plan_num: 6, result_data: results.map((more, at) => item(at, more)) }],
  });
  phone.answer(detail, reply);
  await page.getByText('重试').click();
  const shown = page.locator('.vektabcontent').filter({ visible: true });
  await expect(shown.locator('.report-head')).toHaveText(/到店时间：\s*离店时间：\s*18:20\s*整 改 项：\s*无\s*$/);
  await expect(shown.locator('.report-points')).toHaveText('45/50分，得分率90%');
  const items = shown.locator('.slide_par');
  await expect(items).toHaveText([
    /项目0\s*待整改\s*8\/10分，得分率80%/,
    /项目1\s*8\/10分/,
    /项目2\s*待审核/,
    /项目3\s*已整改/,
    /项目4\s*-\/10分\s/,
  ]);
  await expect(items.getByText('整改记录')).toHaveCount(2);
  await items.nth(2).getByText('项目2').click();
  await phone.opened('html/check_depot/recheck_record', () => items.nth(2).getByText('整改记录').click());
  await phone.back();
  await page.getByText('报告2').click();
  await expect(shown.locator('.report-points')).toHaveText('45/0分');
  expect(phone.requests(detail).at(-1)).toEqual({ report_id: '8', plan_id: '' });

  // The report of the first tab comes after that of the second.
  const release = phone.hold(detail, ({ text }) => text('report_id') === '7', reply);
  await page.getByText('报告1').click();
  await tapAgain(page.getByText('报告2'));
  await expect(items).toHaveCount(5);
  release();
  await expect(page.locator('.slide_par')).toHaveCount(10);
  await items.nth(2).getByText('项目2').click();
  const records = await phone.opened('html/check_depot/recheck_record', () => items.nth(2).getByText('整改记录').click());
  expect(await records.evaluate(() => device.page.params.report_id)).toBe('8');
});
