const asked = new URLSearchParams(location.search).get('edition') ?? '';

/** The package that is installed on this phone. Each edition keeps its own files, texts and secrets. */
export const edition = /^\w+$/.test(asked) ? asked : 'base';
