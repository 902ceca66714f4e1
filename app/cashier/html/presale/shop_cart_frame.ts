/*
 * Brings the shop's cart to presale by running its script and inserting its markup.
 */
import { $ } from 'core';
import markup from '../shop/shop_cart_frame.html';
import '../shop/shop_cart_frame';

$(document.body).html(markup);
