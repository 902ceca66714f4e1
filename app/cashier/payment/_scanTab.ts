/*
 * Gives the scan its own tab for WXPAY and ALIPAY, even without links.
 */
import { changePage } from 'core';
import { pay_type } from './_facts';
import type { linkTab } from './_linkTab';

changePage<typeof linkTab>({ hasLoneTab: () => ['WXPAY', 'ALIPAY'].includes(pay_type) });
