import { VekApi } from 'core';
import { Header, latest, request } from 'kit';

const pauseMilliseconds = 10_000;

/**
 * Shows a number on a button of the header. The returned function loads the number at once, and then every ten seconds until
 * a request fails.
 */
export function headerCount(button: string, service: string): () => Promise<void> {
  const { USERID: user_id } = VekApi.getLoginUser();
  const read = latest(() => request((params) => VekApi.invoke(service, params, null, false), { user_id }));
  let timer = 0;
  return async function count() {
    clearTimeout(timer);
    const result = await read();
    if (!result?.success) return;
    Header.setCount(button, Number(result.data) || 0);
    timer = window.setTimeout(count, pauseMilliseconds);
  };
}
