/*
 * Tells the shared feed and detail code how to query, draw, open and rate display posts. `clist`
 * feeds both the grid and the viewer; the viewer adds the samples from `imglist`, and an item's id
 * plus a position link a tapped photo to its sample.
 */
import { Vek, VekApi, VekApiUI } from 'core';
import { byItem, photosIn } from './_photos';
import type { Circle, Post } from './_posts';

const { DEPARTID: department_id = '', USERID: user_id } = VekApi.getLoginUser();

const effects = (post: Post) => Vek.getVal(post, 'clist', '1');
const item = 'display_items_id';

/** Stores show how they have carried out the display scheme of a week. */
export const displayCircle: Circle = {
  service: 'keloBrelService.service.comment.DisplayQueryService',
  pageSize: 15,
  // Callers count pages from 1, but this query counts from 0, so page 1 goes out as `pageindex` 0.
  query: ({ page, size: pagesize, tab: type }) => ({ pageindex: page - 1, pagesize, department_id, user_id, type }),

  photosOf: (post) => byItem(photosIn(effects(post), item)),

  openPhoto(post, photos, index) {
    const { ID, INDEX } = photos[index]!;
    // The spread comes first, so the lists built here win over fields of the same name in the
    // post.
    const display = {
      ...post,
      allImg: byItem(photosIn(Vek.getVal(post, 'imglist', '1'), item, '', 'type_name')),
      upImg: byItem(photosIn(effects(post), item, '', 'type_name')),
      clickItem: { id: ID, index: INDEX },
    };
    const content = 'html/community/display_circle_view_photoes';
    VekApiUI.openWindow('base', 'display_circle_view_photoes', { title: '陈列详情', content, display });
  },

  write: () =>
    VekApiUI.ask({
      url: 'base',
      name: 'display_circle_add',
      inWindow: true,
      eventName: 'onDisplayCircleAdd',
      params: { title: '晒晒我的陈列图', content: 'html/community/display_circle_add' },
    }),

  rate: (display) =>
    VekApiUI.ask({
      url: 'html/community/display_circle_comment',
      name: 'display_circle_comment',
      eventName: 'onDisplayComment',
      params: { display },
    }),

  openDetail(display) {
    const content = 'html/community/display_circle_comments';
    VekApiUI.openWindow('base', 'display_circle_comments', { title: '陈列详情', content, display });
  },
};
