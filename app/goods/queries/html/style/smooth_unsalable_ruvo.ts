/*
 * Labels the two sale-type chips by position: 畅销 first, 平销 second.
 */
import { $ } from 'core';

$('.vek-op[val]').text((at) => ['畅销', '平销'][at]);
