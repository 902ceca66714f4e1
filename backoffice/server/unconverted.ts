/** Folders whose services don't say yet whose records they touch. Whoever converts one takes out its line. */
export const unconverted: string[] = [
  'clerks',
  'community',
  'distribution',
  'engagement',
  'files',
  'forum',
  'home',
  'learning',
  'messages',
  'reports',
  'settings',
  'shell',
  'stores',
];
