import { html, type Markup } from 'core';
import { mediaGrid, mediaOf } from 'kit';

/** The photos and the videos of a record, or words that say that there are none. Paths are joined by ",". */
export const photosAndVideos = (photos: string, videos: string): { photos: Markup; videos: Markup } => ({
  photos: photos ? mediaGrid(mediaOf(photos)) : html`无图片`,
  videos: videos ? mediaGrid(mediaOf('', videos)) : html`无视频`,
});
