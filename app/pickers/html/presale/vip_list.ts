/*
 * Shows the shop's member list, markup and code, at another address.
 */
import { $ } from 'core';
import markup from '../shop/vip_list.html';
import '../shop/vip_list';

$(document.body).html(markup);
