/** The stores that a call is about, as the store chooser narrows them. */
export const storeScope = 'user_id depot_check_name manage_typeId dealer_ids depot_ids';
