let region: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Tells screen readers of a change that has no words on the screen, such as a row that was moved. The latest wins. For
 * words that have come up on it there is `readOut`.
 */
export function announce(text: string): void {
  const live = (region ??= Object.assign(document.createElement("div"), { className: "tw:sr-only" }));
  live.setAttribute("aria-live", "polite");
  live.setAttribute("data-above-modals", "");
  live.textContent = "";
  if (!live.isConnected) document.body.append(live);
  // Only a change to a region that is already there is read out, and the same words twice are no change.
  clearTimeout(timer);
  timer = setTimeout(() => (live.textContent = text), 100);
}
