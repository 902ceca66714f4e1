/*
 * Brings the shop's settlement to presale: its script runs, then its markup appears.
 */
import { $ } from 'core';
import markup from '../shop/shop_account.html';
import '../shop/shop_account';

$(document.body).html(markup);
