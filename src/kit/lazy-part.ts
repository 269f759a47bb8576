import { lazy, type ComponentType } from "react";

const PAUSE = 1000;

/**
 * A part of a page whose code comes when it is first drawn. Where the line has dropped, its place waits until it is
 * back. React's `lazy` alone would keep the failure until the page is loaded anew, and what is typed around the part
 * would be gone.
 */
export const lazyPart = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  lazy(async () => ({ default: await arrivalOf(load) }));

async function arrivalOf<Code>(load: () => Promise<Code>): Promise<Code> {
  for (let tries = 1; ; tries++) {
    try {
      return await load();
    } catch (failure) {
      console.warn(failure);
      // Ever more seldom: a newer version of the pages may no longer have the file.
      do await new Promise((done) => setTimeout(done, tries * PAUSE));
      while (!navigator.onLine);
    }
  }
}
