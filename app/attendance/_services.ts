import { type RequestResult, rowsOf, type ServerRecord, Vek } from 'core';
import { dayOf, request } from 'kit';

export const appService = 'com.kelo.appservice.impl';
export const visitService = 'com.kelo.app.service_ckdepot';
export const signService = 'keloBrelService.service.signrecord';
export const officeService = 'keloBrelService.service.office';
export const specialService = 'keloBrelService.service.specialattendance';

/** The whole result of one of core's look-ups of shifts. The rows alone don't tell a failure from an empty list. */
export const resultOf = (lookUp: (call: (rows: ServerRecord[], result: RequestResult) => void) => unknown) =>
  request(() => new Promise((done) => lookUp((_rows, result) => done(result))));

/** The lists of a reply that has one for each day, as pairs of a day and its rows. */
export const listsByDay = (data: unknown): [day: string, rows: ServerRecord[]][] =>
  Object.entries(Vek.getJson(data)).flatMap(([key, rows]) =>
    dayOf(key) && Array.isArray(rows) ? [[dayOf(key), rowsOf(rows)]] : [],
  );

/** A list that a record holds. */
export const rowsIn = (record: unknown, name: string): ServerRecord[] => rowsOf(Vek.getVal(record, name, '1'));
