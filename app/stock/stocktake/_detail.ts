// A stock-take for reading only: its head, and what was counted of each style.
import { $, definePage, html, listIn, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, number, record, rowsOf, text } from 'kit';
import markup from './_detail.html';

interface Options {
  /** The service that answers the lines. */
  service: string;
  /** Whether a size is shown. A line without any size to show is left out. All sizes are shown unless told otherwise. */
  isShown?: (size: ServerRecord) => boolean;
}

export function showStocktake({ service, isShown }: Options): void {
  const p0670_id = text(device.page.params, 'V_BILL_NO');
  const depot_id = VekApi.getLoginUser().DEPARTID;
  const sizesOf = (line: ServerRecord): ServerRecord[] =>
    [Vek.getJson(line.subList)].flat().filter((size) => Vek.isObject(size) && (!isShown || isShown(size)));

  $(document.body).append(markup);
  VekApiUI.initLayout();
  definePage({ showMore: () => void $('.head').toggleClass('open') });
  record({ service: 'B6JM', query: { DEPOT_ID: depot_id, P0670_ID: p0670_id } });
  list({
    service,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize, search: query_search }) => ({
      pageindex,
      pagesize,
      depot_id,
      p0670_id,
      query_search,
    }),
    ...(isShown && { rows: ({ data }) => rowsOf(listIn({ data })).filter((line) => sizesOf(line).length) }),
    fields(line) {
      const sizes = sizesOf(line);
      return {
        picture: text(line, 'stycolver_img', 'clothing_img'),
        name: text(line, 'style_name', 'style_id'),
        pieces: sizes.reduce((sum, size) => sum + number(size, 'size_nums'), 0),
        sizes: html`${sizes.map((size) => {
          const name = `${text(size, 'color_name')} ${text(size, 'size_name')}`;
          return html`<i class="tag">${name} × ${number(size, 'size_nums')}</i>`;
        })}`,
      };
    },
  });
}
