type Fields = Record<string, any>;

/** Lets callers leave out the fields and pass only the callback. */
export const shape = <C>(fields?: Fields | C | null, callback?: C): [Fields, C | undefined] =>
  typeof fields === 'function' ? [{}, fields as C] : [(fields as Fields) ?? {}, callback];
