/*
 * Puts the shop page's markup into the body and takes its behaviour from the shop module.
 */
import { $ } from 'core';
import markup from '../shop/shop_analysis_tkw.html';
import '../shop/shop_analysis_tkw';

$(document.body).html(markup);
