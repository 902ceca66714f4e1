/**
 * Whether a file, named from the project's root, is the business of this run. Somebody who tries one feature names its
 * folders in OWN, and what others have left broken is passed over. Without OWN every file counts.
 */
export const isOwn = (file: string): boolean =>
  !process.env.OWN || process.env.OWN.split(',').some((path) => file === path || file.startsWith(`${path}/`));
