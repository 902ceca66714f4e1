import { day } from '../../../backoffice/server/days';
import type { Openings } from '../../../tools/tour';

const month = { dateType: '3', begDate: day(), endDate: day() };

export const openings: Openings = {
  'html/analysis/colligation_sales': [
    { title: '综合指标分析', edition: 'tkw', params: { dateType: '3' } },
    { name: 'office', user: 'office', title: '首页综合指标', edition: 'tkw', taps: ['本周'] },
  ],
  'html/analysis/sales': { user: 'manager', title: '销售分析', taps: ['本月'] },
  'html/analysis/sales_tkw': [
    { user: 'office', title: '完成率分析', params: month },
    {
      name: 'stores',
      user: 'office',
      title: '完成率分析',
      params: ({ companies: [company] }) => ({ ...month, name: company!.name, dealer_ids: company!.id }),
    },
    {
      name: 'clerks',
      user: 'manager',
      title: '完成率分析',
      params: ({ stores: [store] }) => ({ ...month, name: store!.name, depot_ids: store!.id }),
    },
    { name: 'tkw', edition: 'tkw', user: 'manager', title: '销售分析', params: month },
  ],
  'html/analysis/sales_tkws': {
    user: 'manager',
    title: '导购综合分析',
    params: ({ users }) => ({ ...month, clerk_id: users.find(({ code }) => code === 'clerk')!.id, department_id: '101' }),
  },
};
