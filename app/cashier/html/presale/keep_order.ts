/*
 * Shares the shop's page for keeping an order; the body is filled last.
 */
import { $ } from 'core';
import markup from '../shop/keep_order.html';
import '../shop/keep_order';

$(document.body).html(markup);
