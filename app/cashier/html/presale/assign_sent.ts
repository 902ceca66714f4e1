/*
 * Reuses the shop's sender assignment, whose script is evaluated before the body is filled.
 */
import { $ } from 'core';
import markup from '../shop/assign_sent.html';
import '../shop/assign_sent';

$(document.body).html(markup);
