import type { ComponentType } from "react";
import { loadTexts } from "@/i18n/config";
import { lazyPart } from "@/kit/lazy-part";

/** A part that only some of a page's links have: its code and texts come when it is first drawn. */
export const laterScreen = <Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  catalogues: string[] = [],
) =>
  lazyPart(async () => {
    const [screen] = await Promise.all([load(), loadTexts(catalogues)]);
    return screen;
  });
