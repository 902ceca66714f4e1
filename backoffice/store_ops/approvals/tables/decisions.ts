import { tables } from '../../../server/database';
import { day, now, timeText } from '../../../server/days';
import { type Document, documentTypes } from '../documents';
import { approverOf, stepsOf } from '../flow';

/** What somebody has said to a document at one step of its approval. */
export interface Decision {
  /** The document's type and id: the ids of different types may meet. */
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
    /** The oldest of a document first. */
    decisions: Decision[];
    expenseClaims: ExpenseClaim[];
  }
}

const remarks = { agreed: ['同意', '', '情况属实，同意'], refused: ['理由不充分，请补充说明', '本季新品暂不参加'] };

/** So many minutes later, but not after now. */
const later = (time: string, minutes: number): string =>
  [timeText(new Date(Date.parse(time.replace(' ', 'T')) + minutes * 60_000)), now()].sort()[0]!;

/** Where the record doesn't say that all have agreed, half of the stores' papers have passed their first step. */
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
        return { id: String(4800001 + at), storeId, createdBy, createdAt: `${day(-2)} 11:20:00`, remark: '橱窗灯管更换' };
      }),
});
