/*
 * Brings the shop's logistics page to presale; script and markup are the same ones.
 */
import { $ } from 'core';
import markup from '../shop/shop_account_logistics.html';
import '../shop/shop_account_logistics';

$(document.body).html(markup);
