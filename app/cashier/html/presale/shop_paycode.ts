/*
 * Brings the shop's payment code page to presale, script before markup.
 */
import { $ } from 'core';
import markup from '../shop/shop_paycode.html';
import '../shop/shop_paycode';

$(document.body).html(markup);
