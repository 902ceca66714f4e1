/*
 * Reuses the shop's address assignment: script first, then markup into the body.
 */
import { $ } from 'core';
import markup from '../shop/assign_address.html';
import '../shop/assign_address';

$(document.body).html(markup);
