/** Several scripts as one. Each runs as it would in a file of its own: one that fails is reported, and the next goes on. */
export const joinScripts = (scripts: string[]): string =>
  scripts
    .filter(Boolean)
    .map((script) => `try{(()=>{${script}\n})()}catch(error){reportError(error)}\n`)
    .join('');
