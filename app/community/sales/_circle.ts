// The daily reports of the stores as posts, which everybody may praise and comment on.
import { type ServerRecord, Dates } from 'core';
import { rowsOf, text } from 'kit';
import { feed, type FeedOptions } from '../shared/feed';

export const unshared = '未分享';

const reports = 'com.kelo.app.service.comment';
export const ofManagers = `${reports}.VQ_DepotdayCommentManagerService`;
export const ofAll = `${reports}.VQ_DepotdayCommentService`;

function describe(report: ServerRecord) {
  const day = Dates.getDate(text(report, 'days'));
  return {
    id: text(report, 'id'),
    author: text(report, 'depot_name'),
    portrait: '',
    portraitKind: 'depot' as const,
    when: day ? `${Dates.format(day, 'MM/dd EE')} 店铺日报` : '',
    tags: text(report, 'state') === unshared ? [unshared] : [],
    photos: rowsOf(report.photoes).map((style) => ({ path: text(style, 'clothing_img'), note: text(style, 'sale_num') })),
  };
}

/** Fills the page's list with reports. */
export const circle = (options: Omit<FeedOptions, 'describe' | 'pageSize' | 'praiseFailed'>) =>
  feed({ ...options, describe, pageSize: 8, praiseFailed: '点赞失败' });
