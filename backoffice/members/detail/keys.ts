/** What every tab below a member's figures sends. */
export const ofTab = 'vip_id dict_group_id pageSize pageIndex';
