/*
 * Tells the shared feed and detail code how to query, draw, open and rate outfit posts. The grid
 * and the viewer read the same lists but group them differently, so a tapped photo travels as its
 * item's id and its position within the item. Posts without a collocation skip the viewer and open
 * full screen.
 */
import { type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { browse, byItem, paired, photosIn } from './_photos';
import type { Circle, Post } from './_posts';

const { USERID: user_id } = VekApi.getLoginUser();

/** The collocation id of a post that follows no collocation. */
export const noCollocation = '123456789';

/**
 * A record without a path would otherwise become a photo with an empty address, since `pathsOf`
 * answers one path even then.
 */
const hasPhoto = (record: ServerRecord) => text(record, 'img') !== '';
const photosOf = (post: Post, list: string, ...loneNames: string[]) =>
  photosIn(rowsOf(Vek.getVal(post, list, '1')).filter(hasPhoto), 'collocation_items_id', '效果图', ...loneNames);

/** Staff post photos of outfits, most of them based on a collocation of head office. */
export const collocationCircle: Circle = {
  service: 'keloBrelService.service.comment.CollocationringQueryService',
  pageSize: 10,
  query: ({ page: pageindex, size: pagesize, tab: type }) => ({ pageindex, pagesize, user_id, type }),

  // Each list is numbered by itself: one `clist` photo and two unnamed added ones give a plain
  // name, then 效果图1 and 效果图2.
  photosOf: (post) => ['clist', 'addlist'].flatMap((list) => paired(photosOf(post, list))),

  openPhoto(post, photos, index) {
    if (text(post, 'collocation_id') === noCollocation) return browse(photos, index);
    const { ID, INDEX } = photos[index]!;
    // `byItem` may reorder the photos but keeps the order within an item, so `INDEX` still fits.
    const inViewer = (list: string) => byItem(photosOf(post, list, 'type_name'));
    const display = {
      allImg: [...inViewer('clist'), ...inViewer('dp_list')],
      upImg: inViewer('addlist'),
      clickItem: { id: ID, index: INDEX },
    };
    const content = 'html/community/collocation_circle_view_photoes';
    VekApiUI.openWindow('base', 'collocation_circle_view_photoes', { title: '搭配图片详情', content, display });
  },

  write: () =>
    VekApiUI.ask({
      url: 'base',
      name: 'style_collocation_add',
      inWindow: true,
      eventName: 'onStyleCollocationAdd',
      params: { title: '添加搭配圈', content: 'html/community/style_collocation_add' },
    }),

  rate: (collocation) =>
    VekApiUI.ask({
      url: 'html/community/style_collocation_comment',
      name: 'style_collocation_comment',
      eventName: 'onCollocationComment',
      params: { collocation },
    }),

  openDetail(collocation) {
    const content = 'html/community/style_collocation_comments';
    VekApiUI.openWindow('base', 'style_collocation_comments', { title: '搭配详情', content, collocation });
  },
};
