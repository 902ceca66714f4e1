/**
 * Every page runs the scripts that register menus, words and the like, but few pages use them. So the registrations
 * wait until `known` is called for the first time, which returns the filled holder.
 */
export function filledLate<T>(holder: T) {
  const waiting: (() => void)[] = [];
  return {
    enter: (fill: () => void): void => void waiting.push(fill),
    known(): T {
      for (const fill of waiting.splice(0)) {
        // An error in one registration must not stop the others, nor the page.
        try {
          fill();
        } catch (error) {
          reportError(error);
        }
      }
      return holder;
    },
  };
}
