// Works out how far a document has come in its approval, and who has to decide next.
import { leadsStaff } from '../../clerks/charge';
import type { User } from '../../clerks/tables/people';
import { visibleStores } from '../../server/ask';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import { worksFor } from '../../server/rights';
import { type Ask, Refusal } from '../../server/service';
import { type Approver, type Document, documentTypes } from './documents';
import type { Decision } from './tables/decisions';

const userTypes: Record<Approver, string> = { manager: '2', branch: '1', office: '0' };
export const stepIds: Record<Approver, string> = { manager: '7101', branch: '7102', office: '7103' };

const mayDecide = (db: Database, user: User, step: Approver, storeId: string): boolean =>
  user.type === userTypes[step] && leadsStaff(user) && visibleStores(db, user).some(({ id }) => id === storeId);

export const approverOf = (db: Database, step: Approver, storeId: string): User | undefined =>
  db.users.find((user) => mayDecide(db, user, step, storeId));

const above: Record<Approver, Approver> = { manager: 'branch', branch: 'office', office: 'office' };

/** Nobody decides about their own document: where its maker would be the approver, the next higher approver decides. */
export function stepsOf(db: Database, { steps, createdBy, storeId }: Document): Approver[] {
  const maker = byId(db.users, createdBy);
  return [...new Set(steps.map((step) => (maker && mayDecide(db, maker, step, storeId) ? above[step] : step)))];
}

export interface Flow extends Document {
  type: number;
  typeName: string;
  decisions: Decision[];
  /** The approver who has to decide next; undefined when all have agreed or one has refused. */
  next?: Approver;
}

const keyOf = (type: number, id: string) => `${type} ${id}`;

export function flows(db: Database): Flow[] {
  const made = groupBy(db.decisions, ({ type, documentId }) => keyOf(type, documentId));
  return documentTypes.flatMap(({ id: type, name: typeName, find }) =>
    find(db).map((document) => {
      const decisions = made.get(keyOf(type, document.id)) ?? [];
      const isRefused = decisions.some(({ isAgreed }) => !isAgreed);
      const steps = stepsOf(db, document);
      return { ...document, steps, type, typeName, decisions, next: isRefused ? undefined : steps[decisions.length] };
    }),
  );
}

export const waitsFor = ({ db, user }: Ask, { next, storeId, createdBy, isTooLate }: Flow): boolean =>
  next !== undefined && !isTooLate && user.id !== createdBy && mayDecide(db, user, next, storeId);

/** The phone uses one flow type, 0, for all general documents. */
export const flowTypeOf = (type: number): number => (type > 49 ? type : 0);

/** The document that a call names, if the caller works for its store. */
export function flowAsked(ask: Ask, isMeant: (type: number) => boolean, id = ask.text('p0670_id')): Flow {
  const found = flows(ask.db).find((flow) => flow.id === id && isMeant(flow.type));
  if (!found || !worksFor(ask, found.storeId)) throw new Refusal('单据不存在');
  return found;
}
