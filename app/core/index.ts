/** Everything that pages import: `import { VekApi, VekApiUI, … } from 'core'`. The modules load in the order of these lines. */
export { default as $ } from 'jquery';
export { basePage, changePage, definePage, registry } from './runtime/page';
export { Vek } from './runtime/Vek';
export { listIn, recordOf, rowsOf } from './runtime/reading';
export * as Dates from './runtime/dates';
export { Lang, Lang as $lang } from './runtime/Lang';
export { regBox } from './runtime/Brel';
export * from './runtime/types';
export { VekApiUI } from './VekApiUI';
export type { InputOptions } from './ui/choosers';
export { html, type Markup, trustedMarkup } from './ui/html';
export { noteImpatience } from './ui/repeatedTaps';
export { tellFailure } from './ui/toast';
export { VekWX } from './ui/VekWX';
export { createRows, getTemplateHtml } from './ui/rows';
export { VekApi } from './VekApi';
export { Brel } from './Brel';
export { Menu, type MenuItem, type MenuRow } from './services/menus/Menu';
export type { MsgGroup, MsgMenuItem } from './services/menus/MsgMenu';
export { checkLoadData, clearVekLoadData, doGetListData } from './services/lists/paging';
export {
  doRelogWork,
  getFileServerURL,
  getIndexUrl,
  getStorageSetting,
  getSystemParameter,
  shareSystemParameter,
  getWXShopUrl,
  setStorageSetting,
} from './services/settings/parameters';
export { loadImageUrl, onImgError } from './services/media/pictures';
export * from './services/session/session';
export * from './services/session/roles';
export * from './services/page/values';
export * from './services/lists/numbers';
export { GetDateStr, getYearsRange, type FiscalRange } from './services/settings/fiscal';
export { getUserMenus, getUserUnReadCount } from './services/menus/badges';
export * from './services/page/controls';
export { lineChart } from './services/lists/charts';
export { getBillInfo, getPaymentType, getPosBillID, getPreSalePaymentType } from './services/cashier/openBill';
export { addPosSku, chooseSKUToPos } from './services/cashier/cart';
export { withVerdict } from './services/cashier/answers';
export { getStyleOrClothingByCode } from './services/goods/codes';
export { getPhoto, getPhotoOrVideo, getVideo, type Captured } from './services/media/capture';
export { sendVipPhone, sendVipSms, sendVipWx } from './services/members/contact';
export { addDemandReturn, onSaleApply, onSkuApply } from './services/goods/demands';
export { doShareStyle, getClothingByCode, toStyleDetail } from './services/goods/goods';
export { getStyleOpBtns } from './services/goods/buttons';
export { doDownloadFile, doImageClip, doPhotoBrowser, doPlayVideo } from './services/media/viewing';
export { showGoldAward } from './services/community/gold';
export { toVipDetail } from './services/members/members';
export { getLocation, getWeather } from './services/stores/places';
export { codeIn, getQrcodeImg, getServerQrImg, openScanner } from './services/media/scan';
export { VekUploader, type UploadItem } from './services/media/uploads';
export { checkUpdate, isIdle } from './services/settings/versions';
export { getVekGrideHtml, type GridItem } from './ui/widgets/grid';
export { VekPage } from './ui/widgets/pager';
export { MyGesture } from './ui/widgets/swipe';
export { datesOf } from './ui/widgets/presets';
export { selectText } from './ui/widgets/selectText';
export { bindNumber, readNumber, typedNumber, type NumberRule } from './ui/widgets/number';
import './ui/markup';
export { rootUrl, nouserpic, nouserpic2, nostyleimg, nodepoticon, nopicture, userInfo, queryParameter } from './runtime/start';
