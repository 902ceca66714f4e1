import { VekApi } from 'core';
import { Header } from 'kit';

/** Adds a share button to the header, for editions in which staff can send articles to customers. */
export const offerSharing = (): void => VekApi.on('ArticleCanShare', () => Header.setButton({ rightBtnIcon: 'icon-f314' }));
