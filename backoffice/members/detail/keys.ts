/** The keys that every tab on a member's page sends. */
export const ofTab = 'vip_id dict_group_id pageSize pageIndex';
