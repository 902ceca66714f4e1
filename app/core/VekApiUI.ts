import { chooseClothing, chooseClothingToPos } from './services/cashier/cart';
import { toSendSms } from './services/members/contact';
import { getStockHtml } from './services/goods/stockTable';
import { VekApiUI as ui } from './ui/VekApiUI';

/** The page's windows, its calls to other pages, its dialogs and toasts, and the pop-ups that all features share. */
export const VekApiUI = Object.assign(ui, { chooseClothing, chooseClothingToPos, getStockHtml, toSendSms });
