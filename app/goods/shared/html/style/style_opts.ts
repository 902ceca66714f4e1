/*
 * On import, sets the button lists in the `style_opbtns` entry that `Brel._d_` holds. Each
 * button's `type` is the value that `styleOperations` switches on, so the two must change
 * together.
 */
import { Brel, type GridItem } from 'core';

const button = (type: string, itemText: GridItem['itemText'], iconClass: string, iconBgClass: string): GridItem => ({
  attr: { type },
  itemText,
  iconClass,
  iconBgClass,
});

// The row's attribute `follow` chooses the text.
const follow = button(
  'follow',
  [
    { text: '取消关注', attr: { follow: '1' } },
    { text: '关注', attr: { follow: '0' } },
  ],
  'icon-heart',
  'bgc4',
);
const share = button('share', '分享', 'icon-share', 'bgc1');
const collect = button('storage', '为TA收藏', 'icon-star', 'bgc2');
const count = button('sku_count', '盘点', 'icon-task', 'bgc6');
/**
 * This label is fixed, while `stockTitle` changes only the window's title.
 */
const manage = button('sku_add', '进销存', 'icon-stock', 'bgc7');
const detail = button('view_detail', '查看详情', 'icon-goods', 'bgc2');

// Spread first, so other keys survive and these lists replace their namesakes.
Brel._d_.style_opbtns = {
  ...Brel._d_.style_opbtns,
  items: [follow, count, manage, detail],
  store: [follow, share, manage, detail],
  clerk: [follow, share, collect, detail],
};
