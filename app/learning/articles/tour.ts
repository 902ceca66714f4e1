/*
 * Maps page paths to the ways in which each page is opened: one opening, or an array in which the
 * further ones have a `name`. Parameters are either fixed or a function that picks a fitting
 * record from the data, so those openings don't depend on a fixed id.
 */
import type { Openings, Records } from '../../../tools/tour';

/**
 * Picks the first article of this type that has files; the type is compared as a string. There
 * must be one, or reading `article.id` throws. The id is given twice, as `new_id` and inside
 * `new_info`.
 */
const first = (type: string) => (db: Records) => {
  const article = db.articles.find((one) => one.type === type && one.files.length)!;
  return { new_id: article.id, new_info: { newId: article.id } };
};
/** These services provide the tabs, without which there is no list. */
const sections = [
  'mira-service-mobile/api/mobile/fashion/query/fashionTypeByUser',
  'mira-service-mobile/api/mobile/fashion/query/fashionGroupByUser',
  'keloBrelService.service.fashion.QueryFashionDictNameListService',
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_NewSection',
];

/**
 * Pages that wait for their sections list the tab services in `keep`. The empty title of the
 * notice detail matters: only then does that page take its title from the notice.
 */
export const openings: Openings = {
  'html/article/index': [
    { title: '早春色彩', params: first('1') },
    { name: 'share', title: '新品知识', edition: 'ruvo', params: first('6') },
    { name: 'secret', title: '白皮书', params: ({ articles }) => ({ new_id: articles.find(({ secret }) => secret)!.id }) },
  ],
  'html/article/articles': [
    { title: '学习园地', params: { tab_type: 2 }, keep: sections },
    { name: 'office', title: '货品学习', user: 'office', params: { tab_type: 6 }, keep: sections },
  ],
  'html/article/articles_detail': { title: '服务技巧', params: { section_id: '6021', tab_type: 2 }, keep: sections },
  'html/article/fashion': { title: '时尚资讯', keep: sections },
  'html/article/study': { title: '学习园地', keep: sections },
  'html/article/shop_study': { title: '货品学习', params: { tab_type: 6 }, keep: sections },
  'html/article/company_news': [{ title: '公司公告' }, { name: 'open', title: '公司公告', taps: ['新版会员权益说明已上线'] }],
  'html/article/display_guide': { title: '陈列指导' },
  'html/article/display_detail': { title: '早春橱窗执行手册', params: first('3') },
  'html/companyNotice/list': { title: '资讯发布', params: { group_id: '6101' }, keep: sections },
  'html/companyNotice/detail': { title: '', params: { new_id: '6202' } },
  'html/companyNotice/feedback': { title: '反馈', params: { rightBtnText: '发表', new_id: '6203' } },
  'html/study/feedback': { title: '反馈', params: { rightBtnText: '发表', info_id: '5402' } },
};
