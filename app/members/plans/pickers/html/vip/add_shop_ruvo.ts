/*
 * Gives the search box a placeholder that names goods' name and code.
 */
import { searchBox } from '../../../../../goods/shared/searchBox';

searchBox().attr('placeholder', '根据商品名称或商品编码搜索');
