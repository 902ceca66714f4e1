/*
 * Builds the page with the shared `featuredList`, giving it the path 'html/shop/shop_analysis'.
 */
import { featuredList } from '../../_featuredList';

export const page = featuredList('html/shop/shop_analysis');
