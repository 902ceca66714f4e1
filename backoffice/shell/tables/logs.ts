import { tables } from '../../server/database';

/** A report from a phone. Reports are only added, never changed. */
interface LogEntry {
  at: string;
  userId: string;
  /** The report as the phone sent it. */
  entry: Record<string, unknown>;
}

declare module '../../server/database' {
  interface Database {
    pageVisits: LogEntry[];
    logins: LogEntry[];
    /** The phones' logs of requests that involve money or goods. */
    requestLogs: LogEntry[];
    crashes: { at: string; text: string }[];
    /** The codes that were sent by SMS, by mobile number. */
    smsCodes: Map<string, string>;
  }
}

tables({
  pageVisits: () => [],
  logins: () => [],
  requestLogs: () => [],
  crashes: () => [],
  smsCodes: () => new Map(),
});
