import { managersOf } from '../../../stores/staff';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A store manager's summary of a month. */
interface MonthlySummary {
  id: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  date: string;
  text: string;
  /** Stored paths. */
  photos: string[];
}

declare module '../../../server/database' {
  interface Database {
    monthlySummaries: MonthlySummary[];
  }
}

const texts = [
  '本月销售完成率102%，连衣裙和针织开衫贡献最大。会员复购比上月提高3个百分点。\n下月重点：老客回访和新品预热。',
  '客流比上月少一成，通过微信邀约补回部分业绩。新员工已能独立接待，试衣率还需提高。',
  '换季陈列已完成，主推区连带率提升到2.1件。仓库盘点差异2件，已查明原因。',
  '本月参加商场活动三场，新增会员86人。高峰时段收银排队较长，已调整排班。',
  '业绩完成率95%，雨天较多影响客流。已对滞销款做集中折扣区。',
];

tables({
  /** The first store's manager has written for a year, most others for up to four months, and every fifth never. */
  monthlySummaries(db) {
    const stores = db.stores.filter(({ kind }) => kind === 'store');
    return stores
      .flatMap(({ id: storeId }, place) => {
        const [manager] = managersOf(db, storeId);
        const months = place === 0 ? 12 : place % 5;
        return !manager
          ? []
          : Array.from({ length: months }, (_, ago) => ({
              storeId,
              userId: manager.id,
              date: `${day(-3 - ago * 30)} 20:15:00`,
              text: texts[(place + ago) % texts.length]!,
              photos: Array.from(
                { length: [3, 1, 4, 2, 5, 6][(place + ago) % 6]! },
                (_path, at) => `DepotDisplay/Original/summary-${storeId}-${ago}-${at}.svg`,
              ),
            }));
      })
      .map((summary, at) => ({ id: String(8501 + at), ...summary }));
  },
});
