import { useEffect, useState, useSyncExternalStore, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { holdsUnsavedInput } from "@/kit/browser/useHeldTab";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import type { BuilderSection } from "./panels";
import { clearFailedWrites } from "../saving/useSaveStatus";

/** What can hold unsaved changes: a panel, "pages" with the settings of the open page, or the editor of a section. */
export type UnsavedPlace = BuilderSection | "section";

const QUESTIONS: Partial<Record<UnsavedPlace, string>> = {
  section: "editor.inspector.confirmDiscardSection",
  pages: "editor.inspector.confirmDiscardPage",
  settings: "settings.confirmDiscard",
  events: "events.confirmDiscardOrder",
  languages: "languages.confirmDiscard",
  ideas: "ideas.confirmDiscard",
};
/** The writes that are of no use once the changes are discarded. */
const WRITES: Partial<Record<UnsavedPlace, string>> = {
  section: "blocks",
  pages: "pages",
  settings: "site",
  design: "design",
  events: "events",
};

export interface LeaveGuard {
  setUnsaved: (place: UnsavedPlace, isUnsaved: boolean) => void;
  setBusy: (place: UnsavedPlace, isBusy: boolean) => void;
  hasUnsaved: () => boolean;
  /** Whether these may be left. It asks for each that holds unsaved changes, and forgets those that may go. */
  confirmLeave: (...places: UnsavedPlace[]) => Promise<boolean>;
  /** The frame places it. */
  dialogs: ReactNode;
}

function trackMarks() {
  const [unsaved, busy] = [new Set<UnsavedPlace>(), new Set<UnsavedPlace>()];
  const watchers = new Set<() => void>();
  return {
    unsaved,
    busy,
    hasUnsaved: () => unsaved.size > 0,
    setUnsaved(place: UnsavedPlace, isUnsaved: boolean) {
      if (isUnsaved) unsaved.add(place);
      else unsaved.delete(place);
      for (const tell of watchers) tell();
    },
    setBusy: (place: UnsavedPlace, isBusy: boolean) => void (isBusy ? busy.add(place) : busy.delete(place)),
    watch(tell: () => void) {
      watchers.add(tell);
      return () => void watchers.delete(tell);
    },
  };
}

/** The router takes one guard at a time, and a dialog of a panel may need it while nothing else is unsaved. */
function AddressGuard({ marks }: { marks: ReturnType<typeof trackMarks> }) {
  const hasUnsaved = useSyncExternalStore(marks.watch, marks.hasUnsaved);
  return hasUnsaved && <RouteLeavingGuard routerWillLeave={() => false} />;
}

/** Keeps unsaved changes in the website editor from being left by accident. Telling it of them draws nothing anew. */
export function useLeaveGuard(siteId: string): LeaveGuard {
  const { t } = useTranslation("websiteBuilder");
  const { confirm, dialog } = useConfirm();
  const [marks] = useState(trackMarks);

  useEffect(() => {
    const askOnReload = (event: BeforeUnloadEvent) =>
      (marks.hasUnsaved() || holdsUnsavedInput()) && event.preventDefault();
    window.addEventListener("beforeunload", askOnReload);
    return () => window.removeEventListener("beforeunload", askOnReload);
  }, [marks]);

  async function confirmLeave(...places: UnsavedPlace[]): Promise<boolean> {
    if (places.some((place) => marks.busy.has(place))) return false;
    for (const place of places) {
      if (!marks.unsaved.has(place)) continue;
      const question = QUESTIONS[place];
      // oxlint-disable-next-line no-await-in-loop -- one question at a time
      const isAgreed = await confirm({
        title: t("common:unsavedChangesTitle"),
        message: question ? t(question) : t("common:unsavedChangesMessage"),
        confirmLabel: t("editor.discardChanges"),
        tone: "danger",
      });
      if (!isAgreed) return false;
      marks.setUnsaved(place, false);
      const writes = WRITES[place];
      if (writes) clearFailedWrites(siteId, writes);
    }
    return true;
  }

  const dialogs = (
    <>
      {dialog}
      <AddressGuard marks={marks} />
    </>
  );
  return { ...marks, confirmLeave, dialogs };
}
