import { chooseClothing, chooseClothingToPos } from './services/cart';
import { toSendSms } from './services/contact';
import { getStockHtml } from './services/stockTable';
import { VekApiUI as ui } from './ui/VekApiUI';

/** What a page does with windows, other pages and the person in front of it, and the pop-ups that all features share. */
export const VekApiUI = Object.assign(ui, { chooseClothing, chooseClothingToPos, getStockHtml, toSendSms });
