import markup from '../shop/shop_account_cards.html' with { type: 'text' };
import '../shop/shop_account_cards';

document.body.innerHTML = markup;
