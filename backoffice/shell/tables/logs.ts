import { tables } from '../../server/database';

/** What phones report: records that only grow. */
interface LogEntry {
  at: string;
  userId: string;
  /** The report as it came. */
  entry: Record<string, unknown>;
}

declare module '../../server/database' {
  interface Database {
    pageVisits: LogEntry[];
    logins: LogEntry[];
    /** Requests on which money or goods depend, as the phone saw them. */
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
