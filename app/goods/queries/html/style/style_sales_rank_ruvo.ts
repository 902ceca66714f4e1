/*
 * Hints in the search field at goods code or name.
 */
import { $ } from 'core';

$('.input-con .ipt').attr('placeholder', '输入商品代码或名称');
