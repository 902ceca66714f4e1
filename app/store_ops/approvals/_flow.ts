import { Dates, type ServerRecord } from 'core';
import { text } from 'kit';

/** The first part of the service names for approvals. */
export const checks = 'miraBillsCheckService.flow';

/** The code of the tab with documents that wait for the user. */
export const waiting = '0';

export const mallActivity = 155;
export const discountedBill = 160;

/** The types up to 49 share one approval flow, which has the code 0. */
export const flowTypeOf = (type: number): number => (type > 49 ? type : 0);

export const isRunning = (flow: ServerRecord): boolean => text(flow, 'FLOW_FINISHED') === '0';
/** For a refusal the server uses the word "撤回", which means withdrawn. */
export const isRefused = (operation: ServerRecord): boolean => text(operation, 'OP_TYPE') === '撤回';

/** The colour of the tag with a document's state. */
export const stateLook = (flow: ServerRecord): string => (isRunning(flow) ? 'waiting' : isRefused(flow) ? 'danger' : 'success');

/** A document's time, with the clock's time even at midnight; empty when `value` is no time. */
export function timeOf(value: string): string {
  const date = Dates.getDate(value);
  return date ? Dates.format(date, 'yyyy-MM-dd HH:mm') : '';
}
