/*
 * Runs the shop's gift script, then fills the body with its markup.
 */
import { $ } from 'core';
import markup from '../shop/addShopGift.html';
import '../shop/addShopGift';

$(document.body).html(markup);
