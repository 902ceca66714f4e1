import { $, type ServerRecord } from 'core';
import { failureBlock, request } from 'kit';

export interface Section {
  at: string;
  service: string;
  params: ServerRecord;
  /** What the section says after a failure for which the server gives no reason. */
  failed?: string;
  show(data: any, place: JQuery): unknown;
}

/** Says in a section's place why the section is missing, and offers another try. */
export const showFailure = (at: string, msg: string, retry: () => unknown): JQuery =>
  $(at)
    .empty()
    .append(failureBlock('nodata failed', { msg }, retry));

/** Fills one section of a member's page from a request of its own. Only the last request for a place is shown. */
export async function fillSection(section: Section): Promise<void> {
  const { at, service, params, failed = '', show } = section;
  const asked = request(service, params);
  const place = $(at).data('asked', asked).addClass('asking');
  const { success, data, msg } = await asked;
  if (place.data('asked') !== asked || !place[0]?.isConnected) return;
  place.removeClass('asking').empty();
  if (success) show(data, place);
  else showFailure(at, msg || failed, () => fillSection(section));
}

/** Makes a chip the chosen one of its row. False if the chip was chosen already. */
export function chooseChip(chip: HTMLElement): boolean {
  const isNew = !chip.classList.contains('checked');
  $(chip).addClass('checked').siblings().removeClass('checked');
  return isNew;
}

export const chosenIn = (row: string): string => $(row).children('.checked').attr('val') ?? '';
