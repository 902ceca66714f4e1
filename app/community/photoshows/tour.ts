/*
 * Lists how the tour opens each photo show page: its title, its parameters and what to tap
 * afterwards. Parameters given as functions are worked out from the records, so they refer to
 * posts that exist.
 */
import type { Openings, Records } from '../../../tools/tour';

/** A photo show with goods to buy and many comments. */
const shown = ({ photoShows, postComments }: Records) => {
  const talked = (id: string) => postComments.filter(({ targetId }) => targetId === id).length;
  const linked = photoShows.slice(0, 12).filter(({ styleColorIds }) => styleColorIds.length);
  // Sorts a copy, leaving the records in order. With 2, 5 and 3 comments the second post wins. At
  // least one of the first twelve posts must have goods.
  const { id } = [...linked].sort((a, b) => talked(b.id) - talked(a.id))[0]!;
  return { photoshow_id: id, content_type: 1 };
};

/**
 * Has no `photoshow_id`, so the photo show page draws it without asking the server.
 */
const draft = ({ styleColors, users: [user] }: Records) => ({
  photoshow: {
    photoshowId: 1,
    content: '还在写的一条，先看看效果。',
    photoes: styleColors.slice(0, 2).map(({ picture: imgUrl }) => ({ imgUrl })),
    createName: user!.name,
    userImg: user!.photo,
    saleDate: '2026-01-31',
    saleTime: '10:05',
  },
});

const goods = ({ photoShows }: Records) => ({ stycolver_id: photoShows[0]!.styleColorIds[0], isShare: 1 });

export const openings: Openings = {
  'html/user/photoshows': [{ title: '美照社区' }, { name: 'mine', title: '美照社区', taps: ['我的'] }],
  'html/index_things_hux': { edition: 'hux' },
  'html/user/share_shop': [{ title: '分享商品' }, { name: 'goods', title: '分享商品', params: goods }],
  'html/user/photoshow': [
    { title: '美照详情', params: shown },
    { name: 'goods', title: '美照详情', params: shown, taps: ['.styles .row'] },
    { name: 'writing', title: '美照详情', params: shown, taps: ['.talk-hint'] },
    { name: 'draft', title: '美照详情', params: draft },
  ],
  'html/user/template/comment_praise': {
    from: 'html/UI/content_pop',
    title: '评论列表',
    params: (db) => ({ ...shown(db), template: { file: 'html/user/template/comment_praise', name: 'comment_praise' } }),
  },
};
