type Fields = Record<string, any>;

/** Arguments of which the fields may be left out, so that the callback stands alone. */
export const shape = <C>(fields?: Fields | C | null, callback?: C): [Fields, C | undefined] =>
  typeof fields === 'function' ? [{}, fields as C] : [(fields as Fields) ?? {}, callback];
