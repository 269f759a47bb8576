const BUSY_MS = 800;

let marks = 0;

/** Raised while a walkthrough moves the page, so that what closes by itself on scrolling can stay open. */
export function markWalkthroughBusy(): void {
  marks += 1;
  setTimeout(() => {
    marks = Math.max(0, marks - 1);
  }, BUSY_MS);
}

export const isWalkthroughBusy = (): boolean => marks > 0;
