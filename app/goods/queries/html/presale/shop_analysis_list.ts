/*
 * Builds the page with the shared `featuredList`, giving it the path 'html/presale/shop_analysis'.
 */
import { featuredList } from '../../_featuredList';

export const page = featuredList('html/presale/shop_analysis');
