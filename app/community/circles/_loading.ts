import { $, type ServerRecord, VekApiUI } from 'core';
import { covered, failureBlock, request } from 'kit';

/**
 * Makes a function that loads the content of the element `at`. Only the answer to the latest request counts. After a failure,
 * content that is there stays, and an empty element offers another try. `failure` is the message where the server gives no
 * reason.
 */
export function loaderOf<T extends ServerRecord>(
  at: string,
  service: string,
  failure: string,
  show: (data: unknown, params: T) => void,
): (params: T) => Promise<void> {
  let latest = 0;
  return async function load(params) {
    const own = ++latest;
    const place = $(at);
    place.children('.failed').remove();
    const { success, msg, data } = await covered(request(service, params));
    if (own !== latest) return;
    if (success) show(data, params);
    else if (place.children().length) void VekApiUI.showToast(msg || failure);
    else failureBlock('nodata failed', { msg: msg || failure }, () => load(params)).appendTo(place);
  };
}
