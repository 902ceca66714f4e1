/** How `save` tells a failure where a second try would write the same twice: who got no answer looks first. */
export function lookFirst(what: string, failed: (reason: string) => string) {
  let isUnsure = false;
  return {
    unanswered: () => (isUnsure = true),
    failed: (reason: string) => (isUnsure ? `没有收到答复，${what}可能已经保存，请先查看` : failed(reason)),
  };
}
