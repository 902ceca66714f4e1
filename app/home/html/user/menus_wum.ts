import { Menu } from 'core';
import { inspections, presale, transfers } from './_additions';
import { look } from './_looks';

Menu.register({
  ...transfers,
  ...inspections,
  ...presale('shop_cart_footer'),
  C1CC2071: [
    '会员短信查询',
    look('vip_sms_query', 'icon-ee48'),
    'vip_sms_query',
    'html/vip/sms/query',
    { title: '会员短信查询' },
  ],
});
