// Pages import `app/core/VekApi.ts`, which adds the members of the services to this object.
import { api } from './api';
import * as config from './config';
import * as digests from './digests';
import * as events from './events';
import * as forms from './forms';
import { invokeHistory } from './history';
import * as images from './images';
import * as requests from './requests';

/** The page's requests to the server. The object also has every utility of `Vek`, and keeps the page's user and data. */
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
