import markup from '../shop/vip_list.html' with { type: 'text' };
import '../shop/vip_list';

document.body.innerHTML = markup;
