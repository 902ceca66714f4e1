/** Joins several scripts into one. Each runs as in its own file: if one fails, the error is reported and the next one runs. */
export const joinScripts = (scripts: string[]): string =>
  scripts
    .filter(Boolean)
    .map((script) => `try{(()=>{${script}\n})()}catch(error){reportError(error)}\n`)
    .join('');
