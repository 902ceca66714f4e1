/*
 * Runs the shop's coupon message script, then puts its markup in the body.
 */
import { $ } from 'core';
import markup from '../shop/coupons_sms.html';
import '../shop/coupons_sms';

$(document.body).html(markup);
