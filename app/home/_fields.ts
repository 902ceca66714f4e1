import { Vek } from 'core';

/** A field of a server's record as text, empty when it is missing. */
export const field = (record: unknown, name: string): string => String(Vek.getVal(record, name, true) ?? '');

export const isWeb = (address: unknown): address is string => /^https?:\/\//.test(String(address));
