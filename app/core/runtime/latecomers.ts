/**
 * Every page runs the scripts that enter menus, terms and the like, and few pages look at them. So what they enter waits for
 * the first look: `known` answers the filled holder.
 */
export function filledLate<T>(holder: T) {
  const waiting: (() => void)[] = [];
  return {
    enter: (fill: () => void): void => void waiting.push(fill),
    known(): T {
      for (const fill of waiting.splice(0)) {
        // What one has wrong must not cost the others, nor the page that looks.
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
