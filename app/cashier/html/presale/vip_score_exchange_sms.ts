/*
 * Puts the shop page's SMS markup into the body, once the imported shop script has been evaluated.
 */
import { $ } from 'core';
import markup from '../shop/vip_score_exchange_sms.html';
import '../shop/vip_score_exchange_sms';

$(document.body).html(markup);
