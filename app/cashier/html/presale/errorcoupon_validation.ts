/*
 * Shares the shop's script and markup for coupon errors, evaluating the script first.
 */
import { $ } from 'core';
import markup from '../shop/errorcoupon_validation.html';
import '../shop/errorcoupon_validation';

$(document.body).html(markup);
