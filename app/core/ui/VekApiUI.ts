// Pages import `app/core/VekApiUI.ts`, which adds the members of the services to this object.
import { Vek } from '../runtime/Vek';
import { answer, ask } from './ask';
import * as choosers from './choosers';
import { uploadAppLog } from './crashlog';
import * as dialogs from './dialogs';
import { addEventCallback, callFunction, oneEvent, sendEvent } from './events';
import * as files from './files';
import './repeatedTaps';
import { bindInput, focusInput } from './inputs';
import './keyboard';
import './waitingLine';
import { initLayout } from './layout';
import { loader } from './loader';
import { openPhone } from './phone';
import * as sharing from './sharing';
import { state } from './state';
import './taps';
import * as templates from './templates';
import { showToast } from './toast';
import './widgets';
import * as charts from './widgets/charts';
import { showDateChoose } from './widgets/dates';
import * as scrolling from './widgets/scroll';
import { getSumTableHtml } from './widgets/sumTable';
import {
  fullAddress,
  getChannelFile,
  onWindowDisappear,
  onWindowShow,
  op,
  openPage,
  openPages,
  openPopover,
  openWindow,
  pageInit,
  setKeyBack,
  slidBackEnabled,
} from './windows';

/** The page's windows, its calls to other pages, and its dialogs and toasts. */
export const VekApiUI = Object.assign(state, {
  ...Vek,
  sendEvent,
  addEventCallback,
  oneEvent,
  callFunction,
  ask,
  answer,
  op,
  fullAddress,
  getChannelFile,
  openWindow,
  openPopover,
  openPage,
  openPages,
  pageInit,
  setKeyBack,
  slidBackEnabled,
  onWindowShow,
  onWindowDisappear,
  showToast,
  loader,
  ...choosers,
  ...dialogs,
  ...sharing,
  initLayout,
  bindInput,
  focusInput,
  ...files,
  ...templates,
  ...scrolling,
  ...charts,
  showDateChoose,
  getSumTableHtml,
  uploadAppLog,
  openPhone,
});
