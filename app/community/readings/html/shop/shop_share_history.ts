/*
 * Lists the clerk's shares and opens readers on the shop page.
 */
import { showShares } from '../../_history';

showShares('html/shop/shop_share_details');
