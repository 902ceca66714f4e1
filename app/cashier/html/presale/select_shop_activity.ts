/*
 * Shares the shop's activity selection, filling the body after its script has run.
 */
import { $ } from 'core';
import markup from '../shop/select_shop_activity.html';
import '../shop/select_shop_activity';

$(document.body).html(markup);
