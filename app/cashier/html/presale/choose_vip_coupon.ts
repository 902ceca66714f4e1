/*
 * Presents the shop's coupon chooser; its script runs while the markup is still absent.
 */
import { $ } from 'core';
import markup from '../shop/choose_vip_coupon.html';
import '../shop/choose_vip_coupon';

$(document.body).html(markup);
