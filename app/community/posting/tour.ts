/*
 * Describes how the tour opens the posting pages: with which title, parameters, user and taps. A
 * page with several openings has an array, whose entries are told apart by `name`.
 */
import type { Opening, Openings } from '../../../tools/tour';

const posting: Opening = { title: '上传美照', params: { rightBtnText: '预览' } };

export const openings: Openings = {
  'html/user/photoshow_add': [
    { ...posting, name: 'store' },
    { ...posting, name: 'office', user: 'office' },
    {
      ...posting,
      name: 'goods',
      // As a function, `params` gets the back office's data, so the id belongs to goods that exist
      // there.
      params: ({ styleColors }) => ({ rightBtnText: '预览', enterType: 'share_shop', stycolver_id: styleColors[0]!.id }),
      taps: ['.styles .slide-ico'],
    },
  ],
  'html/user/photoshow_style': [
    { name: 'goods', title: '选择商品', params: { brand_group: 'W' }, taps: ['.list .row'] },
    { name: 'filter', title: '选择商品', params: { brand_group: 'W' }, taps: ['筛选'] },
  ],
  'html/user/photoshow_filter': {
    title: '筛选',
    params: { footer_file: 'html/templates/photoshow_filter_footer' },
    taps: ['.stores .vek-op'],
  },
  'html/user/pro_list': {
    // Builds the fields that the picker reads from the first three promotions. The items of a
    // promotion become its `modeList`, matched by `promotionId`; one without items gets an empty
    // list.
    params: ({ promotions, promotionItems }) => ({
      sales: promotions.slice(0, 3).map(({ id, name, begin, end }) => ({
        promotions_id: id,
        promotions_name: name,
        promotions_begdate: begin,
        promotions_enddate: end,
        modeList: promotionItems
          .filter(({ promotionId }) => promotionId === id)
          .map((item) => ({ p0742_id: item.id, promotions_id: id, mode_id: item.modeId, mode_name: item.modeName })),
      })),
    }),
    taps: ['.vek-op'],
  },
};
