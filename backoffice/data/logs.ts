import type { Fill } from '.';

/** What phones report: records that only grow. */
export interface LogEntry {
  at: string;
  userId: string;
  /** The report as it came. */
  entry: Record<string, unknown>;
}

export interface Logs {
  pageVisits: LogEntry[];
  logins: LogEntry[];
  /** Requests on which money or goods depend, as the phone saw them. */
  requestLogs: LogEntry[];
  crashes: { at: string; text: string }[];
  /** The codes that were sent by SMS, by mobile number. */
  smsCodes: Map<string, string>;
}

export const logs: Fill<Logs> = {
  pageVisits: () => [],
  logins: () => [],
  requestLogs: () => [],
  crashes: () => [],
  smsCodes: () => new Map(),
};
