/*
 * Answers the queries about one mall activity: its terms, the goods groups it covers, its
 * attachments, and the plans, style colours and SKUs that fall under it. Each handler resolves the
 * activity through askedActivity, which refuses an unknown id. The plan and style colour queries
 * then narrow the goods by group and plan through goodsOf. Nothing here writes to the database.
 */
import { styleColorRow } from '../../../goods/rows';
import { stockOf } from '../../../goods/shelves';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { goodsOf, storeStock } from '../goods';

const promotion = 'mira-service-bills/api/bills/mall/promotion';

const ofActivity = { path: 'mallActivities' } as const;
/**
 * Serves as the `whose` entry for both groupId and planId, since neither table is kept per store.
 */
const groupId = 'anybody: all stores have the same groups and plans';

function askedActivity({ db, text, path }: Ask) {
  // Services declared with empty keys carry the id in the URL, so the first path segment stands in
  // when p0320_id is empty.
  const activity = byId(db.mallActivities, text('p0320_id') || path[0]!);
  if (!activity) throw new Refusal('商场活动不存在');
  return activity;
}

function askedGroup({ db, text }: Ask) {
  const group = byId(db.goodsGroups, text('groupId'));
  if (!group) throw new Refusal('商品分类不存在');
  return group;
}

const yesNo = (value: boolean) => (value ? 1 : 0);

service(`${promotion}/`, { form: 'microservice GET', keys: '', whose: ofActivity }, (ask) => {
  const activity = askedActivity(ask);
  // cxCaltype is 1 for a deduction by 'receipt' and 2 for any other value. calMinamount follows
  // from the amount itself: a minimum of 500 gives 1, a minimum of 0 gives 0.
  return {
    p0320Id: activity.id,
    p0320Code: `0${activity.id}`,
    actionName: activity.name,
    begDate: activity.begin,
    endDate: activity.end,
    submitDate: activity.submittedAt,
    minAmount: activity.minAmount,
    cxCaltype: activity.deduction === 'receipt' ? 1 : 2,
    calMinamount: yesNo(activity.minAmount > 0),
    allowVipDiscount: yesNo(activity.memberDiscount),
    allowVipScore: yesNo(activity.memberPoints),
  };
});

service(`${promotion}/query/selected/`, { form: 'microservice GET', keys: 'p0320_id', whose: ofActivity }, (ask) => {
  const { goodsGroupIds } = askedActivity(ask);
  // An empty goodsGroupIds means that the activity covers all groups: [] gives isAll true,
  // ['5301'] gives false.
  return { isAll: !goodsGroupIds.length, isSelected: goodsGroupIds };
});

service(`${promotion}/file/list/`, { form: 'microservice GET', keys: '', whose: ofActivity }, (ask) =>
  askedActivity(ask).attachments.map(({ path, isStyle }) => ({ attUrl: path, type: isStyle ? '0' : '4' })),
);

service(
  'mira-service-bills/api/bills/goods/group/list/getData',
  { form: 'microservice GET', keys: 'p0320_id groupState=1 pageIndex pageSize' },
  (ask) => {
    const { goodsGroupIds } = askedActivity(ask);
    // Marks at most one group: the activity's first, or the table's first when the activity names
    // none. With ['5303', '5301'] only 5303 gets '1'. The marks are set before paging, so `at`
    // counts through the whole table and a later page gets no default of its own.
    return ask.page(
      ask.db.goodsGroups.map(({ id, name }, at) => ({
        group_id: id,
        group_name: name,
        SELECTED: id === goodsGroupIds[0] || (!goodsGroupIds.length && !at) ? '1' : '0',
      })),
    );
  },
);

service(
  `${promotion}/mall-promotion/goods-plan/list/`,
  { form: 'microservice GET', keys: 'p0320Id groupId', whose: { ...ofActivity, groupId } },
  (ask) => {
    const [activity, group] = [askedActivity(ask), askedGroup(ask)];
    // Counts the goods of each plan within this activity and group, and drops plans whose count is
    // 0.
    return ask.db.goodsPlans
      .map((plan) => ({ plan, count: goodsOf(ask.db, activity, group, plan).length }))
      .filter(({ count }) => count)
      .map(({ plan, count }) => ({ planId: plan.id, planName: plan.name, mallShare: plan.share, skcNums: count }));
  },
);

service(
  `${promotion}/mall-promotion/skc/getData`,
  {
    form: 'microservice GET',
    keys: 'p0320Id groupId planId pageIndex pageSize total sortby',
    whose: { groupId, planId: groupId },
  },
  (ask) => {
    const { db, user, text } = ask;
    const activity = askedActivity(ask);
    const stock = storeStock(db, activity.storeId);
    const { data, total } = ask.page(goodsOf(db, activity, askedGroup(ask), byId(db.goodsPlans, text('planId'))));
    // Rows are built for the requested page only. nownums is undefined for goods that have no
    // entry in the stock map.
    return { data: data.map((goods) => ({ ...styleColorRow(db, goods, user), nownums: stock.get(goods.id) })), total };
  },
);

service(
  `${promotion}/mall-promotion/sku/getData`,
  {
    form: 'microservice GET',
    keys: 'p0320Id groupId planId pageIndex pageSize stockType=1 styleId colorId total sortby',
    whose: { groupId, planId: groupId },
  },
  (ask) => {
    const { db, text } = ask;
    const { storeId } = askedActivity(ask);
    const skus = db.skus.filter(({ styleId, colorId }) => styleId === text('styleId') && colorId === text('colorId'));
    // Stock is that of the activity's store. Each SKU's version and size must exist, or reading
    // the name throws.
    return ask.page(
      skus.map((sku) => ({
        clothing_id: sku.id,
        stylever_id: sku.versionId,
        stylever_name: byId(db.versions, sku.versionId)!.name,
        size_name: byId(db.sizes, sku.sizeId)!.name,
        barcode: sku.barcode,
        nownums: stockOf(db, storeId, sku.id).onHand,
      })),
    );
  },
);
