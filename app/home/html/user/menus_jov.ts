import { Menu } from 'core';
import { look } from './_looks';

Menu.register({
  C1CC0108: [
    '我的金币',
    look('wdjb', 'icon-fa07', '#4AA7EF'),
    'clerk_my_grades',
    'html/clerk/my_grades',
    { title: '我的金币', rightBtnText: '金币明细' },
  ],
  C1CC2072: 'C1CC0108',
  C1CC4030: 'C1CC0108',
});
