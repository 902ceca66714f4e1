import { chooseClothing, chooseClothingToPos } from './services/cashier/cart';
import { toSendSms } from './services/members/contact';
import { getStockHtml } from './services/goods/stockTable';
import { VekApiUI as ui } from './ui/VekApiUI';

/** What a page does with windows, other pages and the person in front of it, and the pop-ups that all features share. */
export const VekApiUI = Object.assign(ui, { chooseClothing, chooseClothingToPos, getStockHtml, toSendSms });
