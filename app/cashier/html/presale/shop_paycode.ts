import markup from '../shop/shop_paycode.html' with { type: 'text' };
import '../shop/shop_paycode';

document.body.innerHTML = markup;
