import { tables } from '../../server/database';

/** An SMS to many members. Who writes one fills and sends it before the next. */
export interface GroupMessage {
  id: string;
  userId: string;
  memberIds: string[];
  /** Empty until it is sent. */
  sentAt: string;
}

declare module '../../server/database' {
  interface Database {
    groupMessages: GroupMessage[];
  }
}

tables({
  groupMessages: () => [],
});
