/** The keys by which calls name stores and filter them. */
export const storeScope = 'user_id depot_check_name manage_typeId dealer_ids depot_ids';
