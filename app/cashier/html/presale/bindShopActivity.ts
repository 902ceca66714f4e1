/*
 * Loads the shop's activity binding script, then replaces the body with its markup.
 */
import { $ } from 'core';
import markup from '../shop/bindShopActivity.html';
import '../shop/bindShopActivity';

$(document.body).html(markup);
