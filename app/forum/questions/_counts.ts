import { VekApi } from 'core';
import { Header, request } from 'kit';

const pause = 10_000;

/**
 * Shows a number on a button of the header. The returned function loads the number at once, and then every ten seconds until
 * a request fails.
 */
export function headerCount(button: string, service: string): () => Promise<void> {
  const { USERID: user_id } = VekApi.getLoginUser();
  let timer = 0;
  let latest = 0;
  return async function count() {
    const own = ++latest;
    clearTimeout(timer);
    const { success, data } = await request((params) => VekApi.invoke(service, params, null, false), { user_id });
    if (own !== latest || !success) return;
    Header.setCount(button, Number(data) || 0);
    timer = window.setTimeout(count, pause);
  };
}
