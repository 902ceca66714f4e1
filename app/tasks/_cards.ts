/** The states of a small task that everybody gets: 0 not done, 1 still to do, 2 done. */
export const stateClasses: Record<string, string> = { 0: 'danger', 1: 'waiting', 2: 'success' };

export const cardService = (name: string): string => `mira-service-mobile/api/mobile/usertask/app/${name}`;
