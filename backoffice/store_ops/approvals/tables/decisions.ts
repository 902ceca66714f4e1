import { tables } from '../../../server/database';
import { day, now, timeText } from '../../../server/days';
import { type Document, documentTypes } from '../documents';
import { approverOf, stepsOf } from '../flow';

/** An approver's decision about a document, at one step of its approval. */
export interface Decision {
  /** The type and the id of the document. Documents of different types can have the same id. */
  type: number;
  documentId: string;
  userId: string;
  isAgreed: boolean;
  remark: string;
  at: string;
}

interface ExpenseClaim {
  id: string;
  storeId: string;
  createdBy: string;
  createdAt: string;
  remark: string;
}

declare module '../../../server/database' {
  interface Database {
    /** For each document, the oldest decision comes first. */
    decisions: Decision[];
    expenseClaims: ExpenseClaim[];
  }
}

const remarks = { agreed: ['同意', '', '情况属实，同意'], refused: ['理由不充分，请补充说明', '本季新品暂不参加'] };

/** The time so many minutes later, but never later than now. */
const later = (time: string, minutes: number): string =>
  [timeText(new Date(Date.parse(time.replace(' ', 'T')) + minutes * 60_000)), now()].sort()[0]!;

/**
 * How many steps have been decided. If the record has no outcome, half of the stores wait for their last step, and the others for
 * their first.
 */
const stepsTaken = ({ outcome, steps, storeId }: Document): number =>
  outcome ? steps.length : Number(storeId) % 2 ? 0 : steps.length - 1;

tables({
  decisions: (db) =>
    documentTypes.flatMap(({ id: type, find }) =>
      find(db).flatMap((document, nth) => {
        const steps = stepsOf(db, document);
        return steps.slice(0, stepsTaken({ ...document, steps })).map((step, at, taken): Decision => {
          const isAgreed = document.outcome !== 'refused' || at < taken.length - 1;
          const words = remarks[isAgreed ? 'agreed' : 'refused'];
          return {
            type,
            documentId: document.id,
            userId: approverOf(db, step, document.storeId)?.id ?? '',
            isAgreed,
            remark: words[(nth + at) % words.length]!,
            at: later(document.createdAt, 25 * (at + 1)),
          };
        });
      }),
    ),

  expenseClaims: (db) =>
    db.stores
      .filter(({ kind }) => kind === 'store')
      .map(({ id: storeId }, at) => {
        const createdBy = db.users.find((user) => user.storeId === storeId)!.id;
        return { id: String(4800001 + at), storeId, createdBy, createdAt: `${day(-30)} 11:20:00`, remark: '橱窗灯管更换' };
      }),
});
