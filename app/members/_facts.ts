import { VekApi, type RequestResult, type ServerRecord } from 'core';

/** A field of the server's record, as text. */
export const read = (record: ServerRecord, name: string): string => String(VekApi.getVal(record, name, '1') ?? '');

/** The rows of an answer: some services have them in `obj`. */
export const rowsOf = ({ data, obj }: RequestResult): ServerRecord[] => [data, obj, data?.obj].find(Array.isArray) ?? [];

// Lists spell these in two ways.
export const phoneOf = (member: ServerRecord): string => read(member, 'vip_phone') || read(member, 'vip_mobile');
/** "0" when the user follows the member. */
export const concernOf = (member: ServerRecord): string => read(member, 'ISCONCERN') || read(member, 'concern');
