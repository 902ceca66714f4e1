import * as accounts from './accounts';
import { api } from './api';
import { Pos } from './cashier';
import * as config from './config';
import * as digests from './digests';
import * as events from './events';
import * as forms from './forms';
import { stock, style } from './goods';
import { invokeHistory } from './history';
import * as images from './images';
import * as login from './login';
import { checkPass } from './passwordRules';
import * as passwords from './passwords';
import * as requests from './requests';
import { isDoneAllTask } from './transport';

/** The page's way to the server. It answers to every utility of `Vek` too, and keeps the page's user and data. */
export const VekApi = Object.assign(api, {
  ...events, ...requests, ...digests, ...config, ...forms, ...images, ...login, ...accounts, ...passwords,
  companyInfo: config.appConfig, invokeHistory, checkPass, Pos, stock, style, isDoneAllTask,
});
