/*
 * Lists the filters that a page of goods can offer, each with its code, label and choices.
 * Classes, brands and years come from the data, seasons and main classes from shared constants,
 * and the price ranges are fixed here.
 */
import { storeScope } from '../../stores/keys';
import { service } from '../../server/service';
import { mainClasses, seasons } from '../traits';

/** The filters of a list of goods. */
service('MiraBrelService.clothing.QueryClothingFilterService', { form: 'invoke', keys: storeScope }, ({ db }) => {
  // The set names each year once. Sorting as text and reversing puts the latest year first, given
  // codes of equal length.
  const years = [...new Set(db.styles.map(({ yearCode }) => yearCode))].sort().reverse();
  return [
    { code: 'styleClass', name: '大类', items: Object.keys(mainClasses).map((name) => ({ name, value: name })) },
    { code: 'stylesubClass', name: '小类', items: db.styleClasses.map(({ code, name }) => ({ name, value: code })) },
    { code: 'brandId', name: '品牌', items: db.brands.map(({ id, name }) => ({ name, value: id })) },
    { code: 'styleYear', name: '年份', items: years.map((year) => ({ name: `${year}年`, value: year })) },
    { code: 'styleSeason', name: '季节', items: seasons.map((name, at) => ({ name, value: String(at + 1) })) },
    {
      code: 'price',
      name: '价格',
      type: 'range',
      items: ['0,300', '300,600', '600,1000', '1000,2000'].map((value) => ({ value, valueType: 'number' })),
    },
  ];
});
