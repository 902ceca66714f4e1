import { tables } from '../../server/database';

/** Somebody who has registered with an invitation code and waits for the store's review. */
export interface Application {
  id: string;
  storeId: string;
  /** The account that the person gets. */
  userCode: string;
  userType: string;
  name: string;
  /** "1" male, "2" female. */
  sex: string;
  mobile: string;
  at: string;
}

declare module '../../server/database' {
  interface Database {
    applications: Application[];
  }
}

tables({
  applications: () => [],
});
