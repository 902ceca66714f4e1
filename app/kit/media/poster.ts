import { VekApi } from 'core';

/** The address of the preview picture that the server makes of a video. `path` is the video's path below the attachments. */
export function posterOf(path: string): string {
  const base = (VekApi.appConfig().api_url ?? '').replace(/^(?!https?:\/\/)/, 'http://').replace(/\/$/, '');
  return `${base}${base.includes('/mobile') ? '' : '/mobile'}/getVideoThumbnail?url=${encodeURIComponent(path)}`;
}
