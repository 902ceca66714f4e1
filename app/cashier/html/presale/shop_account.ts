import markup from '../shop/shop_account.html' with { type: 'text' };
import '../shop/shop_account';

document.body.innerHTML = markup;
