/** What pages import: `import { VekApi, VekApiUI, … } from 'core'`. The order of these lines is the order of loading. */
export { default as $ } from 'jquery';
export { basePage, changePage, definePage } from './runtime/page';
export { Vek } from './runtime/Vek';
export * as Dates from './runtime/dates';
export { Lang } from './runtime/Lang';
export { regBox } from './runtime/Brel';
export * from './runtime/types';
export { VekApiUI } from './VekApiUI';
export { VekWX } from './ui/VekWX';
export { createRows, getTemplateHtml } from './ui/rows';
export { VekApi } from './VekApi';
export { Brel } from './Brel';
export { Menu, type MenuItem, type MenuRow } from './services/Menu';
export { checkLoadData, clearVekLoadData, doGetListData } from './services/paging';
export { list } from './services/list';
export { record } from './services/record';
export { filterPanel, type FilterAnswer, type FilterGroup, type FilterValue } from './services/filter';
export * as FilterParts from './services/filterParts';
export {
  doRelogWork, getFileServerURL, getIndexUrl, getStorageSetting, getSystemParameter, getWXShopUrl, setStorageSetting,
} from './services/parameters';
export { loadImageUrl, onImgError } from './services/pictures';
export * from './services/session';
export * from './services/common';
export * from './services/numbers';
export { GetDateStr, getYearsRange, type FiscalRange } from './services/fiscal';
export { getUserMenus, getUserUnReadCount } from './services/badges';
export * from './services/controls';
export { lineChart } from './services/charts';
export { getBillInfo, getPaymentType, getPosBillID, getPreSalePaymentType } from './services/bills';
export { addPosSku, chooseSKUToPos } from './services/cart';
export { getStyleOrClothingByCode } from './services/codes';
export { getPhoto, getPhotoOrVideo, getVideo, type Captured } from './services/capture';
export { sendVipPhone, sendVipSms, sendVipWx } from './services/contact';
export { addDemandReturn, onSaleApply, onSkuApply } from './services/demands';
export { doShareStyle, getClothingByCode, toStyleDetail } from './services/goods';
export { getStyleOpBtns } from './services/goodsButtons';
export { doDownloadFile, doImageClip, doPhotoBrowser, doPlayVideo } from './services/media';
export { toVipDetail } from './services/members';
export { doChooseClerk, doGetVipOpBtns, doVipOpClick, memberButtons, memberContacts, onCommonVipOpClick } from './services/memberActions';
export { getLocation, getWeather } from './services/places';
export { getQrcodeImg, getServerQrImg, openScanner } from './services/scan';
export { findSlideTarget, startCarousel } from './services/slides';
export { VekUploader, type UploadItem } from './services/uploads';
export { checkUpdate } from './services/versions';
export { createCodeBox, type CodeBox } from './ui/widgets/code';
export { getVekGrideHtml, type GridItem } from './ui/widgets/grid';
export { createMonth, type Month, type MonthOptions } from './ui/widgets/month';
export { datesOf } from './ui/widgets/presets';
export { bindNumber, readNumber, typedNumber, type NumberRule } from './ui/widgets/number';
export * as PopUp from './ui/popup';
export { oneAtATime } from './ui/oneAtATime';
import './ui/markup';
export {
  rootUrl, nouserpic, nouserpic2, nostyleimg, nodepoticon, nopicture, userInfo, queryParameter,
} from './runtime/start';
