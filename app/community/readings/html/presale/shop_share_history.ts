/*
 * Lists the clerk's shares and opens readers on the presale page.
 */
import { showShares } from '../../_history';

showShares('html/presale/shop_share_details');
