/*
 * Changes the hint in the search box to goods code or name.
 */
import { searchBox } from '../../shared/searchBox';

searchBox().attr('placeholder', '输入商品代码或名称');
