import { $, definePage, rowsOf, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, money, text } from 'kit';
import { togglePanel } from '../../../../goods/shared/goodsRow';
import { openPhoto, photoGrid } from '../../../shared/feed';
import { hasLinkedGoods, isOfficial } from '../../../shared/show';
import { addPhotoShowReadLog } from '../../_log';
import { changed, idOf } from '../../_show';
import { momentOf, showWithTalk } from '../../_talkPanel';

const { params } = device.page;

const rows = (show: ServerRecord, name: string) => rowsOf(Vek.getVal(show, name, '1'));

function fields(show: ServerRecord): ServerRecord {
  return {
    when: momentOf(show, 'saleDate', 'saleTime'),
    official: isOfficial(show) ? '官方' : '',
    linked: hasLinkedGoods(show) ? '关联商品' : '',
    photos: photoGrid(rows(show, 'photoes').map((photo) => ({ path: text(photo, 'imgUrl', 'IMG_URL') }))),
    styleCount: rows(show, 'productList').length,
  };
}

/** Shows the linked goods, with the field names that goods rows have elsewhere. */
function showStyles(show: ServerRecord): void {
  const styles = rows(show, 'productList').map((style) => ({
    imgUrl: text(style, 'imgUrl'),
    stycolver_id: text(style, 'stycolverId', 'stycolver_id'),
    style_name: text(style, 'styleName'),
    color_name: text(style, 'colorName'),
    price: money(text(style, 'jPrice')),
  }));
  draw('.styles', 'style', styles);
}

/** One photo show. The page also previews a post that is still being written and exists only on this phone. */
export const page = definePage({
  openPhoto,
  togglePanel: (style: ServerRecord, row: HTMLElement) => togglePanel(style, row),

  ready() {
    VekApiUI.initLayout();
    const [id, draft] = [text(params, 'photoshow_id'), params.photoshow];
    if (id) return page.read(id);
    if (!idOf(draft)) return;
    draw('.show', 'show', draft, fields);
    showStyles(draft);
  },

  async read(id: string) {
    $('.show').addClass('loading');
    // The lists and this page's own count are to include this reader.
    await addPhotoShowReadLog(id);
    VekApiUI.sendEvent(changed, id);
    showWithTalk(id, { fields, loaded: showStyles });
  },
});
