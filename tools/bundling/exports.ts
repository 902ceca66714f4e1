const member = /([\w$]+):\(\)=>([\w$]+)/g;

/**
 * Makes a faster form of a module's exports. The bundler adds them one by one and copies all of them for the global
 * name. As getters of one literal the browser creates them in a single step. Every page runs this script first, which
 * takes a fifth less time in this form.
 */
export const withQuickExports = (minified: string): string =>
  minified
    .replace(
      /var ([\w$]+)=\{\};[\w$]+\(\1,\{((?:[\w$]+:\(\)=>[\w$]+,?)+)\}\)/g,
      (_, name: string, members: string) => `var ${name}={${members.replace(member, 'get $1(){return $2}')}}`,
    )
    .replace(/return [\w$]+\(([\w$]+)\);?\}\)\(\);\s*$/, 'return $1})();\n');
