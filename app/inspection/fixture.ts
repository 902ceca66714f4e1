/**
 * Shares service names, built on one prefix, and an inspector's id between modules.
 */
export const inspection = 'MiraBrelService.checkDepot';
export const content = `${inspection}.CheckDepotContentService`;
export const saveItem = `${inspection}.SaveCheckDepotReportItemsService`;
export const createReport = `${inspection}.CreateReportService`;
export const inspectorId = '3003';
