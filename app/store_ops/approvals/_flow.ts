import type { ServerRecord } from 'core';
import { text } from 'kit';

/** The services of the approval flow. */
export const checks = 'miraBillsCheckService.flow';

/** The tab of documents that wait for the user. */
export const waiting = '0';

export const mallActivity = 155;
export const discountedBill = 160;

export const isRunning = (flow: ServerRecord): boolean => text(flow, 'FLOW_FINISHED') === '0';
/** The server calls a refusal a withdrawal. */
export const isRefused = (operation: ServerRecord): boolean => text(operation, 'OP_TYPE') === '撤回';

/** The look of the mark that tells how far a document has come. */
export const stateLook = (flow: ServerRecord): string => (isRunning(flow) ? 'waiting' : isRefused(flow) ? 'danger' : 'success');
