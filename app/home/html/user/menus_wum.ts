import { Menu } from 'core';
import { inspections, presale, transfers } from './_additions';

Menu.register({
  ...transfers,
  ...inspections,
  ...presale('shop_cart_footer'),
  C1CC2071: ['会员短信查询', 'vip_sms_query', 'vip_sms_query', 'html/vip/sms/query', { title: '会员短信查询' }],
});
