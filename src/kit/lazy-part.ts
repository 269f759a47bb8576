import { lazy, type ComponentType } from "react";
import { loadTexts } from "@/i18n/config";

const PAUSE = 1000;

/**
 * A part of a page whose code comes when it is first drawn, with the texts that only it needs. Where the line has
 * dropped, its place waits until it is back. React's `lazy` alone would keep the failure until the page is loaded anew,
 * and what is typed around the part would be gone.
 */
export const lazyPart = <Props extends object>(load: () => Promise<ComponentType<Props>>, catalogues?: string[]) =>
  lazy(async () => {
    const [part] = await arrivalOf(() => Promise.all([load(), catalogues && loadTexts(catalogues)]));
    return { default: part };
  });

/** What `load` fetches, however long the line stays away, unless it may fail only so many times. */
export async function arrivalOf<Code>(load: () => Promise<Code>, mostTries = Infinity): Promise<Code> {
  for (let tries = 1; ; tries++) {
    try {
      return await load();
    } catch (failure) {
      if (tries === mostTries) throw failure;
      console.warn(failure);
      // Ever more seldom: a newer version of the pages may no longer have the file.
      do await new Promise((done) => setTimeout(done, tries * PAUSE));
      while (!navigator.onLine);
    }
  }
}
