import { useEffect } from "react";
import { useTranslation } from "react-i18next";

let holds = 0;

export const holdsUnsavedInput = (): boolean => holds > 0;

/** Has the desktop application ask before it closes this tab. Closed tabs don't come back there. */
export function useHeldTab(isHeld: boolean): void {
  const { t } = useTranslation();
  useEffect(() => {
    if (!isHeld) return undefined;
    holds += 1;
    window.desktop?.holdsUnsavedInput({
      title: t("unsavedChangesTitle"),
      message: t("unsavedChangesMessage"),
      leave: t("leave"),
      stay: t("stay"),
    });
    return () => {
      holds -= 1;
      if (!holds) window.desktop?.holdsUnsavedInput(null);
    };
  }, [isHeld, t]);
}
