// `app/core/VekApi.ts` completes it by what the services add: pages get that one.
import { api } from './api';
import * as config from './config';
import * as digests from './digests';
import * as events from './events';
import * as forms from './forms';
import { invokeHistory } from './history';
import * as images from './images';
import * as requests from './requests';

/** The page's way to the server. It answers to every utility of `Vek` too, and keeps the page's user and data. */
export const VekApi = Object.assign(api, {
  ...events,
  ...requests,
  ...digests,
  ...config,
  ...forms,
  ...images,
  companyInfo: config.appConfig,
  invokeHistory,
});
