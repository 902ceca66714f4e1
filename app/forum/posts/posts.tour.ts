/*
 * Describes how a tour opens each forum page: the title and the parameters that its opener would
 * pass. Where a page needs an existing record, `params` is a function that finds a fitting one in
 * the data, so no id is fixed here.
 */
import type { Openings } from '../../../tools/tour';

/**
 * The ids run on across the groups: the first has 1 to 8, the second 9 and 10. The factor 8 must
 * match the length of the first group, or ids would repeat or skip.
 */
const types = [
  { index: 0, items: ['陈列分享', '销售技巧', '新品心得', '会员服务', '穿搭灵感', '面料知识', '门店故事', '活动反馈'] },
  { index: 1, items: ['求助', '闲聊'] },
].map(({ index, items }) => ({
  index,
  items: items.map((itemText, at) => ({ itemText, forum_type: String(index * 8 + at + 1), iconClass: 'icon-tag' })),
}));

export const openings: Openings = {
  'html/forum/list': { title: '论坛管理', params: { rightBtnIcon: [{ val: 'message', icon: 'icon-eb50' }] } },
  'html/forum/add': { title: '发帖', params: { rightBtnText: '发布', forum_type: types, eventName: 'onAddForum' } },
  'html/forum/info': [
    {
      name: 'article',
      title: '帖子详情',
      params: ({ posts }) => ({ post_id: posts.find(({ official }) => official)!.id, post_type: '1' }),
    },
    {
      name: 'photos',
      title: '帖子详情',
      // More than three files are required, and the lookup throws if no post has that many.
      params: ({ posts }) => ({ post_id: posts.find(({ files }) => files.length > 3)!.id, post_type: '0' }),
    },
  ],
  'html/forum/unread_nums': { title: '论坛消息' },
  'html/forum/unread_comments': [
    { name: 'comments', title: '评论', params: { comment_type: '0', rightBtnText: '一键已阅' } },
    { name: 'praises', title: '点赞', params: { comment_type: '1', rightBtnText: '一键已阅' } },
  ],
};
