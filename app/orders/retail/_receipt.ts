import type { RequestResult } from 'core';
import { type Media, mediaOf, recordOf, request, text } from 'kit';

export const tickets = 'keloBrelService.service.uploadTicket';

/** The bill whose receipt the page shows. */
export const p0670_id = text(device.page.params, 'p0670_id');

/** Asks for the photos that the server has of it. The reply's data is a record also where there are none. */
export async function askForPhotos(): Promise<RequestResult<{ photos: Media[] }>> {
  const result = await request(`${tickets}.QueryPeceiptPictureService`, { p0670_id, isPc: 0 });
  return { ...result, data: { photos: mediaOf(text(recordOf(result.data), 'photo_url')) } };
}
