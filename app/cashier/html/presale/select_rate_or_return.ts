/*
 * Shares the shop's page for choosing rate or return; edits there apply here.
 */
import { $ } from 'core';
import markup from '../shop/select_rate_or_return.html';
import '../shop/select_rate_or_return';

$(document.body).html(markup);
