import type { Fill } from '.';

/** An SMS to many members. Who writes one fills and sends it before the next. */
export interface GroupMessage {
  id: string;
  userId: string;
  memberIds: string[];
  /** Empty until it is sent. */
  sentAt: string;
}

export interface GroupMessages {
  groupMessages: GroupMessage[];
}

export const groupMessages: Fill<GroupMessages> = {
  groupMessages: () => [],
};
