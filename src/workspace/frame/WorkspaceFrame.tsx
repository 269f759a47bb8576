import { useQuery } from "@tanstack/react-query";
import { Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { Outlet, useLocation, useSearchParams } from "react-router";
import { useCurrentRoute } from "@/kernel/frame/route";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useMay } from "@/kernel/roles/useMay";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { editConflict } from "../live/edit-conflict";
import { listExport } from "../list-export";
import { LoadStatePanel } from "./LoadStatePanel";
import { overviewQuery } from "./overview";
import { useSaveSetup } from "./overview-writes";
import { useOtherViewers } from "../presence";
import type { SetupPart } from "../set-up/SetupMenu";
import { useWorkspace } from "../useWorkspace";
import { PresenceAvatars } from "./PresenceAvatars";
import { SectionNav } from "./SectionNav";
import { useLiveWorkspace } from "./useLiveWorkspace";
import { useUntoldFailures } from "./useUntoldFailures";
import { useSectionList } from "./useSectionList";

// Every section waits for this frame, so that its dialogs come when they are wanted.
const ListExportDialog = whenWanted(
  async () => (await import("../sheets/ListExportDialog")).ListExportDialog,
  ["eventExports"],
);
const EditConflictDialog = whenWanted(async () => (await import("../live/EditConflictDialog")).EditConflictDialog);
const ExportDownloadFromLink = whenWanted(
  async () => (await import("@/people/ExportDownloadFromLink")).ExportDownloadFromLink,
);
const SetupDialog = whenWanted(async () => (await import("../set-up/SetupDialog")).SetupDialog, ["events"]);

/** Stands around the sections of an event's workspace, and stays while they change. */
export function WorkspaceFrame() {
  const { isMember } = useWorkspace();
  const right = useCurrentRoute()?.right;
  const mayOpen = useMay("event.workspace");
  if (isMember) return <Workspace />;
  // Show callers see the running show alone, and everybody else a refusal: the page's, or here the server's.
  return mayOpen && right !== "event.callCues" ? <PermissionDeniedPage /> : <Outlet />;
}

function Workspace() {
  const { eventId } = useWorkspace();
  useLiveWorkspace(eventId);
  const overview = useQuery(overviewQuery(eventId));
  const lists = useUntoldFailures();
  const exported = listExport.use();
  const conflict = editConflict.use();
  const hasFile = useSearchParams()[0].has("file");
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-x-8 tw:gap-y-3 tw:lg:grid-cols-[200px_minmax(0,1fr)] tw:print:block">
      <Sections />
      <div data-page-start tabIndex={-1} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:outline-none">
        <LoadStatePanel
          // The sections load by themselves; without this they only lack what follows from the event's type.
          loadState={{ status: overview.isLoadingError ? "partial" : "ready", failed: ["listEventVerticals"] }}
          onRetry={overview.refetch}
        />
        <LoadStatePanel
          loadState={{ status: lists.isLacking ? "partial" : "ready", failed: [] }}
          onRetry={lists.refetch}
        />
        <HiddenSection />
        <Outlet />
      </div>
      <Suspense>
        {exported && <ListExportDialog of={exported} onClose={() => listExport.set(null)} />}
        {hasFile && <ExportDownloadFromLink eventId={eventId} />}
        {conflict && <EditConflictDialog conflict={conflict} onClose={() => editConflict.set(null)} />}
      </Suspense>
    </div>
  );
}

/** Says of a section that it isn't in the list, where the user may put it there. */
function HiddenSection() {
  const { t } = useTranslation("eventOps", { keyPrefix: "hidden" });
  const { openedHidden, overview } = useSectionList();
  const save = useSaveSetup();
  if (!openedHidden || !overview?.me?.runsEvent) return null;
  return (
    <Callout>
      {t("title")}
      <Button variant="tertiary" size="xs" onClick={() => save.start({ showSections: [openedHidden] })}>
        {t("show")}
      </Button>
    </Callout>
  );
}

/** Beside the section where there is room; on a phone it folds away behind its button. */
function Sections() {
  const { t } = useTranslation("eventOps");
  const { key } = useLocation();
  const others = <PresenceAvatars viewers={useOtherViewers()} />;
  // Open for one choice.
  const [openAt, setOpenAt] = useState<string>();
  const [part, setPart] = useState<SetupPart>();
  function setUp(chosen: SetupPart): void {
    setOpenAt(undefined);
    setPart(chosen);
  }
  return (
    <>
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-4 tw:lg:hidden tw:print:hidden">
        <Button
          variant="ghost"
          size="sm"
          className="tw:-mt-2 tw:-ml-3"
          aria-haspopup="dialog"
          startIcon={<Icon name="dots-grid" size={16} />}
          onClick={() => setOpenAt(key)}
        >
          {t("nav.label")}
        </Button>
        {others}
      </div>
      <Drawer side="left" title={t("nav.label")} open={openAt === key} onClose={() => setOpenAt(undefined)}>
        <SectionNav onSetUp={setUp} />
      </Drawer>
      {/* As high as the window leaves room for below the event's menu, so that its end is in sight from the start. */}
      <div className="tw:sticky tw:top-[calc(var(--sticky-top,0px)+16px)] tw:flex tw:max-h-[max(400px,calc(100dvh-190px))] tw:flex-col tw:max-lg:hidden tw:print:hidden">
        <SectionNav onSetUp={setUp} />
        <div className="tw:px-3 tw:pt-3 tw:empty:hidden">{others}</div>
      </div>
      <Suspense>{part && <SetupDialog part={part} onClose={() => setPart(undefined)} />}</Suspense>
    </>
  );
}
