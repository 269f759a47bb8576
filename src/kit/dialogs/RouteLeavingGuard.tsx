import { useEffect, useEffectEvent, useRef, useSyncExternalStore, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useBlocker, type Location } from "react-router";
import { ConfirmModal } from "./ConfirmModal";
import { useHeldTab } from "../browser/useHeldTab";
import { form_helper_isEditted, form_helper_reset, isBeingSaved, watchEdited } from "../form/edited-fields";

/** Where a page goes that is closed. */
const NOWHERE: Location = { pathname: "", search: "", hash: "", state: null, key: "" };

export interface RouteLeavingGuardProps {
  /** True when leaving for that place loses nothing. */
  routerWillLeave?: (next: Location) => boolean;
  /** The parameters of the address that say what is being edited: to change one is to leave. */
  recordParams?: readonly string[];
  /** For a dialog: Back also leaves it where only the query changes. */
  isInDialog?: boolean;
  header?: ReactNode;
  content?: ReactNode;
  resetNewEventForm?: () => void;
}

/**
 * Asks before a navigation throws unsaved edits away; one for each page. A navigation whose state carries
 * `confirmedNavigation`, such as the one after a save, passes unasked.
 */
export function RouteLeavingGuard(props: RouteLeavingGuardProps) {
  const { routerWillLeave, recordParams = [], isInDialog, header, content, resetNewEventForm } = props;
  const { t } = useTranslation();
  const placeOf = ({ pathname, search }: Location) =>
    [pathname, ...recordParams.map((name) => new URLSearchParams(search).get(name))].join();
  // Some pages go by these in place of a state of their own.
  useSyncExternalStore(watchEdited, form_helper_isEditted);
  useHeldTab(routerWillLeave?.(NOWHERE) === false);
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    const staysHere = placeOf(nextLocation) === placeOf(currentLocation) && !(isInDialog && historyAction === "POP");
    if (nextLocation.pathname === "/signin" || staysHere) return false;
    // The mark stays in the history, where it says nothing of edits made since.
    if (nextLocation.state?.confirmedNavigation && historyAction !== "POP") return false;
    return routerWillLeave?.(nextLocation) === false;
  });

  const isSaving = useSyncExternalStore(watchEdited, isBeingSaved);
  const isHeld = blocker.state === "blocked";
  const isSaved = isHeld && routerWillLeave?.(blocker.location) !== false;
  // The router throws when it is told twice, and this may be drawn again before it has left.
  const released = useRef<unknown>(undefined);
  function goOn() {
    if (released.current === blocker) return;
    released.current = blocker;
    blocker.proceed?.();
  }
  const goOnUnasked = useEffectEvent(goOn);
  useEffect(() => {
    if (isSaved) goOnUnasked();
  }, [isSaved]);

  return (
    <ConfirmModal
      isOpen={isHeld && !isSaving && !isSaved}
      title={header ?? t("unsavedChangesTitle")}
      tone="danger"
      confirmLabel={t("leave")}
      cancelLabel={t("stay")}
      onClose={() => blocker.reset?.()}
      onConfirm={() => {
        resetNewEventForm?.();
        form_helper_reset();
        goOn();
      }}
    >
      {content ?? t("unsavedChangesMessage")}
    </ConfirmModal>
  );
}
