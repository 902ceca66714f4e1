import { searchBox } from '../_searchBox';

searchBox().attr('placeholder', '输入商品代码或名称');
