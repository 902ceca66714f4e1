// The photo shows of the community, or the photo shows with goods to share, in a list with three tabs. Pages import
// `_feed.css`.
import { $, Dates, isStoreUser, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { save, text } from 'kit';
import { feed, type Feed, type FeedOptions as AnyFeed, type Post } from '../shared/feed';
import { isOfficial } from '../shared/show';
import { changed, idOf } from './_show';
import { doSharePhotoShow } from './_sharing';

interface FeedOptions extends Pick<AnyFeed, 'service' | 'query' | 'tabs'> {
  /** Whether the photo shows link to goods, which customers then buy from the user's store. */
  isGoods: boolean;
}

const pageSize = 15;

/** The post that was opened last, itself or its comments: when the event `changed` arrives, it is about this post. */
let opened: ServerRecord | undefined;

const open = (name: string, params: object) => VekApiUI.openWindow('base', name, { ...params });

const count = (show: ServerRecord, name: string, what: string) => `${Vek.getFloatValue(text(show, name), 0)} ${what}`;

export function photoShowFeed({ isGoods, ...listed }: FeedOptions): Feed {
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
      opened = show;
      const params = { title: '美照详情', content: 'html/user/photoshow' };
      open('photoshowInfo', { ...params, photoshow_id: idOf(show), content_type: Number(isGoods) });
    },

    comment(show) {
      opened = show;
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
        if (await doSharePhotoShow(show, isGoods)) await renew(show);
      },
    }),
  });

  /** The latest request for each post: answers to earlier requests are dropped. */
  const latest = new WeakMap<ServerRecord, object>();

  /** Loads a post anew and redraws it in its place, so that the user keeps the position in a long list. */
  async function renew(show: ServerRecord): Promise<void> {
    // The user has gone on to another tab.
    if (!shows.records().includes(show)) return;
    const own = {};
    latest.set(show, own);
    const { success, msg, data } = await shows.read(show);
    if (latest.get(show) !== own) return;
    if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
    if (data) shows.update(show, data);
    // The post's author has deleted it.
    else shows.refresh();
  }

  // A tap on the open tab loads it anew. The strip marks a newly tapped tab only after this handler has run.
  $('.vektab').on('click', ({ currentTarget }) => void ($(currentTarget).hasClass('active') && shows.reload()));
  VekApiUI.addEventCallback(changed, () => {
    if (opened && shows.records().includes(opened)) void renew(opened);
    else shows.reload();
  });
  return shows;
}

/** Opens the page for a new photo show. */
export function openPosting(params: object = {}): void {
  opened = undefined;
  open('photoshow_add', { title: '上传美照', content: 'html/user/photoshow_add', rightBtnText: '预览', ...params });
}
