/*
 * Presents the shop's clerk chooser; the import runs before the body is replaced.
 */
import { $ } from 'core';
import markup from '../shop/choose_clerks.html';
import '../shop/choose_clerks';

$(document.body).html(markup);
