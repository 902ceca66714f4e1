/*
 * Serves the form in which a photo show is written: the brand groups to choose from, the details
 * of a product to link, and the saving itself. Saving checks the whole request before it touches
 * the table, so a refused request leaves nothing behind.
 */
import { styleColorRow } from '../../../goods/rows';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { keysOf } from '../../whose';

const storeUser = '2';
const official = '0';

service('com.kelo.kav.app.service.menu.QueryBrandGroupCodeService', { form: 'invoke', keys: 'user_id' }, ({ db }) =>
  db.brandGroups.map(({ code, name }) => ({ group_code: code, brand_name: name })),
);

service(
  'miraBillsArchivesService.archives.BrandGroupQuery',
  {
    form: 'invokeV3Java',
    ...keysOf('pageIndex pageSize v1{ pageNumber pageSize showPageNo filterFields{ company_id group_type=0 state=1 } }'),
  },
  (ask) => {
    // Only the requested page is mapped, while total is passed on beside it for the client's
    // paging.
    const { data, total } = ask.page(ask.db.brandGroups);
    return { v1: data.map(({ code, name }) => ({ group_code: code, group_name: name })), total };
  },
);

service(
  'keloBrelService.service.clothing.QueryProductByStycolverIdService',
  { form: 'invoke', keys: 'user_id depot_id stycolver_id' },
  ({ db, text, user }) => {
    const goods = byId(db.styleColors, text('stycolver_id'));
    // Refusing here matters because styleColorRow is given the product as found.
    if (!goods) throw new Refusal('没有找到该商品');
    return inCapitals(styleColorRow(db, goods, user));
  },
);

service(
  'keloBrelService.service.photoShow.SavePCPhotoShowService',
  {
    form: 'invoke',
    keys: 'title content status=1 type brandGroupCode stycolverIds imgUrls user_id departmentId source=1',
  },
  ({ db, text, list, user }) => {
    const [content, photos, styleColorIds] = [text('content'), list('imgUrls'), list('stycolverIds')];
    // The request names its author, who must be the signed-in user; the show is then stored under
    // that same user.
    if (text('user_id') !== user.id) throw new Refusal('没有权限');
    // Text of spaces alone is refused, but accepted text is stored untrimmed.
    if (!content.trim() || !photos.length) throw new Refusal('请填写内容并上传图片');
    if (!db.brandGroups.some(({ code }) => code === text('brandGroupCode'))) throw new Refusal('品牌集合不存在');
    // An empty list passes, so a show can be saved without goods; one unknown id refuses the whole
    // show.
    if (!styleColorIds.every((id) => byId(db.styleColors, id))) throw new Refusal('关联的商品不存在');
    // Store users can't publish official shows; users of other types can.
    if (text('type') === official && user.type === storeUser) throw new Refusal('没有权限发布官方美照');
    db.photoShows.push({
      id: db.newId(),
      userId: user.id,
      text: content,
      createdAt: now(),
      photos,
      styleColorIds,
      official: text('type') === official,
    });
  },
);
