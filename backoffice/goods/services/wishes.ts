import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';

service(
  'MiraBrelService.clothing.UpdateMainStyleService',
  { form: 'invoke', keys: 'user_ids style_ids type status depot_ids' },
  ({ db, text, list }) => {
    const [clerkIds, styleIds, kind] = [list('user_ids'), list('style_ids'), text('type') || '0'];
    db.featured = db.featured.filter(
      (one) => !(clerkIds.includes(one.clerkId) && styleIds.includes(one.styleId) && one.kind === kind),
    );
    if (text('status') !== '0') return;
    for (const clerkId of clerkIds) {
      // Head office sends its own store, which is none, also for the clerks of another.
      const storeId = byId(db.users, clerkId)?.storeId ?? '';
      for (const styleId of styleIds) db.featured.push({ clerkId, styleId, kind, storeId });
    }
  },
);

service(
  'MiraBrelService.clothing.DeleteMainStyleService',
  { form: 'invoke', keys: 'user_id style_ids depot_ids' },
  ({ db, list }) => {
    const [storeIds, styleIds] = [list('depot_ids'), list('style_ids')];
    db.featured = db.featured.filter((one) => !storeIds.includes(one.storeId) || !styleIds.includes(one.styleId));
  },
);

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_DemandReturn',
  { form: 'invoke', keys: 'department_id op_data op_type' },
  ({ db, store, text, json }) => {
    const kind = text('op_type');
    for (const { clothing_id: skuId, num } of json('op_data') ?? []) {
      if (!byId(db.skus, skuId)) throw new Refusal(`没有找到商品：${skuId}`);
      db.pendingSkus = db.pendingSkus.filter((one) => !(one.storeId === store?.id && one.kind === kind && one.skuId === skuId));
      if (Number(num) > 0) db.pendingSkus.push({ storeId: store?.id ?? '', kind, skuId, quantity: Number(num) });
    }
  },
);

service(
  'com.kelo.app.service.sale.AddSalesApplyService',
  { form: 'invoke', keys: 'depot_id stycolver_id user_id' },
  ({ db, user, store, text }) => {
    const styleColorId = text('stycolver_id');
    if (!byId(db.styleColors, styleColorId)) throw new Refusal('没有找到该商品');
    const isOpen = db.promotionRequests.some(
      (one) => one.storeId === store?.id && one.styleColorId === styleColorId && one.state === '已提交',
    );
    if (isOpen) throw new Refusal('该商品已申请促销，请等待审批');
    db.promotionRequests.push({
      id: db.newId(),
      storeId: store?.id ?? '',
      styleColorId,
      userId: user.id,
      date: day(),
      state: '已提交',
    });
  },
);
