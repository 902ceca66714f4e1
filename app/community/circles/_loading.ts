import { $, type ServerRecord, VekApiUI } from 'core';
import { covered, failureBlock, latest, request } from 'kit';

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
  const read = latest((params: T) => covered(request(service, params)));
  return async function load(params) {
    const place = $(at);
    place.children('.failed').remove();
    const result = await read(params);
    if (!result) return;
    const msg = result.msg || failure;
    if (result.success) show(result.data, params);
    else if (place.children().length) void VekApiUI.showToast(msg);
    else failureBlock('nodata failed', { msg }, () => load(params)).appendTo(place);
  };
}
