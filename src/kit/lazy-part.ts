import { lazy } from "react";

const TRIES = 300;
const PAUSE = 1000;

/**
 * React's `lazy` for a part of a page: where the line has dropped, its place waits until it is back. React itself would
 * keep the failure until the page is loaded anew, and what is typed around the part would be gone.
 */
export const lazyPart: typeof lazy = (load) => lazy(() => arrivalOf(load));

async function arrivalOf<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let tries = 1; ; tries++) {
    try {
      return await load();
    } catch (failure) {
      // No line is that bad, so the part itself is broken.
      if (tries === TRIES) throw failure;
    }
    do await new Promise((done) => setTimeout(done, PAUSE));
    while (!navigator.onLine);
  }
}
