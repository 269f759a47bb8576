import { useEffect, useState } from "react";
import { afterPaint } from "@/kit/browser/after-paint";
import { browserStorage } from "@/kit/browser/stored";

const MARK = "ksr_has_typeface";

export const noteTypeface = (): void => void (browserStorage.read(MARK) || browserStorage.write(MARK, "1"));

/** The typeface is too large for a first visit's sign-in. A browser that has shown the dashboard has it already. */
export function showKnownTypeface(): void {
  if (browserStorage.read(MARK)) import("@fontsource-variable/inter/wght.css").catch(() => {});
}

/** Fetches the typeface for what the page says now. */
async function fetchTypeface(): Promise<void> {
  await import("@fontsource-variable/inter/wght.css");
  await document.fonts.load('1em "Inter Variable"', document.querySelector("main")?.textContent);
  noteTypeface();
}

/**
 * Whether the page is still set in the device's own letters. The typeface comes once the page stands; a browser that has
 * shown it before needn't wait.
 */
export function useAwaitsTypeface(isStanding: boolean): boolean {
  const [isAwaited, setIsAwaited] = useState(true);
  const mayCome = isStanding || !!browserStorage.read(MARK);
  useEffect(() => {
    if (!mayCome || !document.fonts) return;
    return afterPaint(() => {
      fetchTypeface().then(
        () => setIsAwaited(false),
        () => {},
      );
    });
  }, [mayCome]);
  return isAwaited;
}
