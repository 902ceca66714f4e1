/*
 * Presents the shop's pick-up store chooser, with script and markup both shared.
 */
import { $ } from 'core';
import markup from '../shop/choose_delivery_depot.html';
import '../shop/choose_delivery_depot';

$(document.body).html(markup);
