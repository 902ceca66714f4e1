/** The window's bars leave free what the screen's shape and the system's bars cover. */
export function leaveEdges(): void {
  const { top, bottom } = device.facts.safeArea();
  document.body.style.setProperty('--safe-top', `${top}px`);
  document.body.style.setProperty('--safe-bottom', `${bottom}px`);
}
