import type { Opening, Openings, Records } from '../../../tools/tour';

const history: Opening = { title: '分享阅读记录', taps: ['不限'] };

/** An item that the clerk has shared and that has led to a sale. */
function sold({ users, deals }: Records) {
  const { clerkId: clerk_id, photoShowId: content_id } = deals.find((deal) => deal.clerkId === users[0]!.id && deal.photoShowId)!;
  return { clerk_id, content_id };
}
const readers: Opening = { title: '分享阅读记录', params: sold, taps: ['.reader > .row'] };

export const openings: Openings = {
  'html/shop/shop_share_history': [history, { name: 'today', title: '分享阅读记录' }],
  'html/shop/shop_share_details': readers,
  'html/presale/shop_share_history': history,
  'html/presale/shop_share_details': readers,
};
