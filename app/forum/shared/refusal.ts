/** Words a refused change with the server's reason, such as a post that was deleted meanwhile: `failed: because('发帖失败')`. */
export const because =
  (words: string) =>
  (reason: string): string =>
    reason ? `${words}：${reason}` : words;
