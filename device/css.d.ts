/**
 * Lets TypeScript accept imports of style sheets, with type any.
 */
declare module '*.css';
