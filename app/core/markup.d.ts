/** The text of a markup file: `import markup from './page.html' with { type: 'text' }`. */
declare module '*.html' {
  const text: string;
  export default text;
}
