import { Menu } from 'core';
import { transfers } from './_additions';

Menu.register({
  ...transfers,
  C1CC0010: { itemText: '试茶登记' },
  C1CC0023: { itemText: '试茶分析' },
});
