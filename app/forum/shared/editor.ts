/** The name for an editor's window. Who has begun to write in one and answers something else meanwhile finds it as she left it. */
export const editorWindow = (): string => (device.windows.names().includes('add') ? 'add_answer' : 'add');
