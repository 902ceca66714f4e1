/** A name for the editor's window. A second editor gets another name, so that a text begun in the first one isn't lost. */
export const editorWindow = (): string => (device.windows.names().includes('add') ? 'add_answer' : 'add');
