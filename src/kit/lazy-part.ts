import { lazy } from "react";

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
      console.warn("A part of the page didn't load", failure);
      // Ever more seldom: a newer version of the pages may no longer have the file.
      do await new Promise((done) => setTimeout(done, tries * PAUSE));
      while (!navigator.onLine);
    }
  }
}
