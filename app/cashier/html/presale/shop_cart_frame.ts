import markup from '../shop/shop_cart_frame.html' with { type: 'text' };
import '../shop/shop_cart_frame';

document.body.innerHTML = markup;
