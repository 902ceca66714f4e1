/*
 * Brings the shop's purse payment to presale; the markup is inserted after the import.
 */
import { $ } from 'core';
import markup from '../shop/vip_purse_pay.html';
import '../shop/vip_purse_pay';

$(document.body).html(markup);
