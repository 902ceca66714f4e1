// Cashier bills that may not have received the decision on their discount yet. The server doesn't list them, so the phone
// does.
import { VekApi } from 'core';

const storeKey = 'untold_bills';
const kept = (): string[] => (VekApi.storage(storeKey) ?? '').split(',').filter(Boolean);

export const isUntold = (billId: string): boolean => kept().includes(billId);

export const noteUntold = (billId: string): void => void VekApi.storage(storeKey, [...new Set([...kept(), billId])].join());

export const noteTold = (billId: string): void =>
  void (
    isUntold(billId) &&
    VekApi.storage(
      storeKey,
      kept()
        .filter((id) => id !== billId)
        .join(),
    )
  );
