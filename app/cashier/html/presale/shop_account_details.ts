/*
 * Brings the shop's account details to presale, with the script evaluated before the markup.
 */
import { $ } from 'core';
import markup from '../shop/shop_account_details.html';
import '../shop/shop_account_details';

$(document.body).html(markup);
