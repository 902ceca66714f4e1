// The photo shows of the community, and those with goods to share: one list with three tabs. It brings its look with
// _feed.css.
import { $, Dates, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { type List, list, save, text } from 'kit';
import { feed, type Post } from '../shared/feed';
import { changed, idOf, isOfficial } from './_show';
import { canShare, doSharePhotoShow } from './_sharing';

type Listed = Pick<Parameters<typeof list>[0], 'service' | 'query' | 'tabs'>;

interface FeedOptions extends Listed {
  /** Shows that stand for goods: customers buy them from the user's store. */
  isGoods: boolean;
}

const open = (name: string, params: object) => VekApiUI.openWindow('base', name, { ...params });

const count = (show: ServerRecord, name: string, what: string) => `${Vek.getFloatValue(text(show, name), 0)} ${what}`;

export function photoShowFeed({ isGoods, ...listed }: FeedOptions): List<ServerRecord> {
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
    pageSize: 15,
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
      const service = 'keloBrelService.service.photoShow.DeletePCPhotoShowStatusService';
      const params = { photoshowId: idOf(show), source: '1' };
      const confirm = '确定要删除该美照晒晒？';
      if (await save({ service, params, confirm, failed: '删除美照晒晒失败' })) shows.reload();
    },

    ...(canShare() && {
      async share(show: ServerRecord) {
        if (await doSharePhotoShow(show, isGoods)) shows.reload();
      },
    }),
  });

  // A tap on the chosen tab asks for what is new. The strip marks a tab only after this.
  $('.vektab').on('click', ({ currentTarget }) => void ($(currentTarget).hasClass('active') && shows.reload()));
  VekApiUI.addEventCallback(changed, () => shows.refresh());
  return shows;
}

/** Opens the page for a new photo show. */
export const openPosting = (params: object = {}): unknown =>
  open('photoshow_add', { title: '上传美照', content: 'html/user/photoshow_add', rightBtnText: '预览', ...params });
