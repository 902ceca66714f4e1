/*
 * Tells the tour how to open each target page: as which user, under which title and with which
 * parameters. Months are worked out from the current date, so the pages open on the present month.
 */
import type { Openings } from '../../../tools/tour';

const shown = () => {
  const today = new Date();
  return { year: today.getFullYear(), month: today.getMonth() + 1 };
};

const setting = { content: 'html/target/target_setting', allTarget: 186000, rightBtnText: '保存' };
/**
 * Pads the month, as curdate needs the form '2025-03'.
 */
const month = () => `${shown().year}-${String(shown().month).padStart(2, '0')}`;

export const openings: Openings = {
  'html/target/year': { user: 'manager', title: '指标查询' },
  'html/target/month': [
    { user: 'manager', title: '指标查询', params: shown },
    { name: 'clerk', title: '指标查询', params: shown },
  ],
  'html/target/month_clerk': [
    { user: 'manager', title: '分配导购指标', params: shown },
    { name: 'clerk', title: '导购指标', params: () => ({ ...shown(), clerk: { user_id: '3001', user_name: '林静怡' } }) },
  ],
  'html/target/target_setting': { user: 'manager', title: '设置指标', params: () => ({ ...setting, type: 0, curdate: month() }) },
  'html/target_day': { title: '日指标' },
  'html/target_month': { user: 'manager', title: '月指标完成' },
};
