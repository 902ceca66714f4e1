/*
 * Shows the shop's address form in presale; its script runs before the markup is set.
 */
import { $ } from 'core';
import markup from '../shop/address.html';
import '../shop/address';

$(document.body).html(markup);
