// The photo shows of the community, or the photo shows with goods to share, in a list with three tabs. Pages import
// `_feed.css`.
import { Dates, isStoreUser, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { type List, save, text } from 'kit';
import { feed, type FeedOptions as AnyFeed, type Post } from '../shared/feed';
import { isOfficial } from '../shared/show';
import { changed, idOf } from './_show';
import { doSharePhotoShow } from './_sharing';

interface FeedOptions extends Pick<AnyFeed, 'service' | 'query' | 'tabs'> {
  /** Whether the photo shows link to goods, which customers then buy from the user's store. */
  isGoods: boolean;
}

const pageSize = 15;

const open = (name: string, params: object) => VekApiUI.openWindow('base', name, { ...params });

const count = (show: ServerRecord, name: string, what: string) => `${Vek.getFloatValue(text(show, name), 0)} ${what}`;

export function photoShowFeed({ isGoods, ...listed }: FeedOptions): List {
  const { USERID } = VekApi.getLoginUser();

  const describe = (show: ServerRecord): Post => ({
    id: idOf(show),
    author: text(show, 'createName'),
    portrait: text(show, 'userImg'),
    when: Dates.getFormatDateString(text(show, 'CREATE_DATE'), true),
    tags: [isOfficial(show) ? '官方' : [], isGoods || text(show, 'isReleClo') === '是' ? '关联商品' : []].flat(),
    words: text(show, 'content'),
    photos: rowsOf(Vek.getVal(show, 'PHOTOES', '1')).map((photo) => ({ path: text(photo, 'IMG_URL') })),
    facts: [count(show, 'readNum', '次浏览'), count(show, 'shareNum', '次分享'), count(show, 'buyNum', '次购买')],
    isRemovable: text(show, 'user_id') === String(USERID),
  });

  const shows = feed({
    ...listed,
    pageSize,
    describe,

    open(show) {
      const params = { title: '美照详情', content: 'html/user/photoshow' };
      open('photoshowInfo', { ...params, photoshow_id: idOf(show), content_type: Number(isGoods) });
    },

    comment(show) {
      const photoshow_id = idOf(show);
      const template = { file: 'html/user/template/comment_praise', name: 'comment_praise' };
      open(`photoshow_comment${photoshow_id}`, { title: '评论列表', content: 'html/UI/content_pop', template, photoshow_id });
    },

    async remove(show) {
      const removed = await save({
        service: 'keloBrelService.service.photoShow.DeletePCPhotoShowStatusService',
        params: { photoshowId: idOf(show), source: '1' },
        confirm: '确定要删除该美照晒晒？',
        failed: '删除美照晒晒失败',
        repeatable: true,
      });
      if (removed) shows.refresh();
    },

    // Only staff of a store have customers to share with.
    ...(isStoreUser() && {
      async share(show: ServerRecord) {
        if (await doSharePhotoShow(show, isGoods)) shows.refresh();
      },
    }),
  });

  VekApiUI.addEventCallback(changed, async (id) => {
    const show = shows.records().find((one) => idOf(one) === id);
    if (!show) return shows.refresh();
    // If all rows were read anew, colleagues' new posts would push this one out of the user's sight.
    const now = await shows.read(show);
    if (now) shows.update(show, now);
    else shows.refresh();
  });
  return shows;
}

/** Opens the page for a new photo show. */
export const openPosting = (params: object = {}): void =>
  open('photoshow_add', { title: '上传美照', content: 'html/user/photoshow_add', rightBtnText: '预览', ...params });
