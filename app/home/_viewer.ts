import { VekApi } from 'core';

/** For whom the page is, and in which store: an answer that was asked for by somebody else comes too late. */
export function viewer(): string {
  const { USERID = '', DEPARTID = '' } = VekApi.getLoginUser();
  return `${USERID} ${DEPARTID}`;
}

/** Lets the parts of a page that ask for the same at the same time share one request. */
export function shared<T>(ask: () => Promise<T>): () => Promise<T> {
  const running = new Map<string, Promise<T>>();
  return () => {
    const asker = viewer();
    const answer = running.get(asker) ?? ask().finally(() => running.delete(asker));
    running.set(asker, answer);
    return answer;
  };
}
