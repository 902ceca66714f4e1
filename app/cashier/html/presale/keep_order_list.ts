/*
 * Shares the shop's list of kept orders, script first, then markup.
 */
import { $ } from 'core';
import markup from '../shop/keep_order_list.html';
import '../shop/keep_order_list';

$(document.body).html(markup);
