/*
 * Gives presale the shop's line assignment page, script first and markup second.
 */
import { $ } from 'core';
import markup from '../shop/assign_skus.html';
import '../shop/assign_skus';

$(document.body).html(markup);
