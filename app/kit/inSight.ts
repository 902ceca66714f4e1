/**
 * An observer that calls `act` once for each line that it observes, when the line comes near the visible part of the
 * screen or of `root`. This saves work on long bills, most of whose lines are never looked at.
 */
export function onceInSight(act: (line: HTMLElement) => unknown, root: Element | Document = document): IntersectionObserver {
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        observer.unobserve(target);
        act(target as HTMLElement);
      }
    },
    { root, rootMargin: '400px 0px' },
  );
  return observer;
}
