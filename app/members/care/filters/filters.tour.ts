/*
 * Opens two filter pages with the same sample groups; VALUE is the position plus one, so the first
 * page starts with 大衣, '2'.
 */
import type { Openings } from '../../../../tools/tour';

const content = [
  {
    code: 'classCode',
    name: '品类',
    multi: '1',
    items: ['连衣裙', '大衣', '衬衫', '毛衣'].map((NAME, at) => ({ NAME, VALUE: `${at + 1}` })),
  },
  { code: 'birthday', name: '生日', type: 'range', items: [{ NAME: '自定义', VALUE: '-1', valueType: 'date' }] },
];

export const openings: Openings = {
  'html/vip/clothes_filter': { params: { content, filters: { classCode: '2' } } },
  'html/msg/care_filter': { params: { content } },
};
