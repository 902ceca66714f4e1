/*
 * Brings the shop's order page to presale, replacing whatever the body held before.
 */
import { $ } from 'core';
import markup from '../shop/shop_account_cards.html';
import '../shop/shop_account_cards';

$(document.body).html(markup);
