import { VekApi } from 'core';
import { Header } from 'kit';

/** Some editions let staff send articles to their customers. */
export const offerSharing = (): void => VekApi.on('ArticleCanShare', () => Header.setButton({ rightBtnIcon: 'icon-f314' }));
