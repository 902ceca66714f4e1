import { Menu } from 'core';
import { inspections, presale } from './_additions';

Menu.register({
  ...inspections,
  ...presale('presale_shop_cart_footer'),
  C1CC0001: { itemText: '账务学习' },
  C1CC2001: 'C1CC0001',
  C1CC0017: { itemText: 'IT知识学习' },
  C1CC2006: 'C1CC0017',
  C1CC0030: { win_params: { title: '会员申请' } },
});
