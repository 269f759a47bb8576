import { useEffect } from "react";
import { useTranslation } from "react-i18next";

let holds = 0;

export const holdsUnsavedInput = (): boolean => holds > 0;

/** Other tabs know this one by a lock, which goes with it. */
const LOCK = "ksr_unsaved_input:";

/** Only secure addresses have them. */
const locks = (): LockManager | null | undefined => navigator.locks;

let endLock = () => {};

/** Again with each input, as a page that is still loading has no name yet. */
function tellOtherTabs(): void {
  endLock();
  const isOver = new Promise<void>((over) => (endLock = over));
  // A page is named after its fields are drawn.
  queueMicrotask(() => void locks()?.request(LOCK + document.title, { mode: "shared" }, () => isOver));
}

/** The titles of the tabs in which something isn't saved, this one among them. */
export async function unsavedTabs(): Promise<string[]> {
  const { held = [] } = (await locks()?.query()) ?? {};
  const titles = held.flatMap(({ name = "" }) => (name.startsWith(LOCK) ? name.slice(LOCK.length) : []));
  return [...new Set(titles.length || !holds ? titles : [document.title])];
}

/** Has the desktop application ask before it closes this tab. Closed tabs don't come back there. */
export function useHeldTab(isHeld: boolean): void {
  const { t } = useTranslation();
  useEffect(() => {
    if (!isHeld) return undefined;
    holds += 1;
    tellOtherTabs();
    window.desktop?.holdsUnsavedInput({
      title: t("unsavedChangesTitle"),
      message: t("unsavedChangesMessage"),
      leave: t("leave"),
      stay: t("stay"),
    });
    return () => {
      holds -= 1;
      if (holds) return;
      endLock();
      window.desktop?.holdsUnsavedInput(null);
    };
  }, [isHeld, t]);
}
