/** The content of a markup file: `import markup from './_parts.html'`. */
declare module '*.html' {
  const markup: import('./ui/html').Markup;
  export default markup;
}
