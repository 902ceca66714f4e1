/**
 * Whether a file, named from the project's root, belongs to the features of this run. A developer who tries one feature names its
 * folders in OWN, and broken files of other features are passed over. Without OWN every file counts.
 */
export const isOwn = (file: string): boolean =>
  !process.env.OWN || process.env.OWN.split(',').some((path) => file === path || file.startsWith(`${path}/`));
