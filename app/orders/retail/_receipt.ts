import type { RequestResult } from 'core';
import { type Media, mediaOf, recordOf, request, text } from 'kit';

export const tickets = 'keloBrelService.service.uploadTicket';

/** The bill whose receipt the page shows. */
export const p0670_id = text(device.page.params, 'p0670_id');

/** Asks for the photos of the bill's receipt. The answer holds a list, even when there are none. */
export async function askForPhotos(): Promise<RequestResult<{ photos: Media[] }>> {
  const result = await request(`${tickets}.QueryPeceiptPictureService`, { p0670_id, isPc: 0 });
  return { ...result, data: { photos: mediaOf(text(recordOf(result.data), 'photo_url')) } };
}
