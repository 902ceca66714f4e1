/** What pages import: `import { VekApi, VekApiUI, … } from 'core'`. The order of these lines is the order of loading. */
export { default as $ } from 'jquery';
export { definePage, changePage } from './runtime/page';
export { Vek } from './runtime/Vek';
export * as Dates from './runtime/dates';
export { VekApi } from './runtime/VekApi';
export { Lang } from './runtime/Lang';
export { regBox } from './runtime/Brel';
export * from './runtime/types';
export { VekApiUI } from './ui/VekApiUI';
export { VekWX } from './ui/VekWX';
export { Brel } from './Brel';
export {
  apiready, rootUrl, nouserpic, nouserpic2, nostyleimg, nodepoticon, nopicture, userInfo, queryParameter,
} from './runtime/start';
