/*
 * Puts the shop page's markup into the body, once the imported shop script has been evaluated.
 */
import { $ } from 'core';
import markup from '../shop/vip_score_exchange.html';
import '../shop/vip_score_exchange';

$(document.body).html(markup);
