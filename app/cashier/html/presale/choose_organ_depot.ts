/*
 * Presents the shop's sender chooser, so a change there also changes presale.
 */
import { $ } from 'core';
import markup from '../shop/choose_organ_depot.html';
import '../shop/choose_organ_depot';

$(document.body).html(markup);
