import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, Outlet, useLocation } from "react-router";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { ExportDownloadFromLink } from "@/people/ExportDownloadFromLink";
import { editConflict } from "../edit-conflict";
import { EditConflictDialog } from "../EditConflictDialog";
import { listExport } from "../list-export";
import { ListExportDialog } from "../ListExportDialog";
import { LoadStatePanel } from "../LoadStatePanel";
import { overviewQuery } from "../overview";
import { presenceQuery } from "../presence";
import { sectionAddress } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { isWorkspaceLive } from "../workspace-mode";
import { useLiveWorkspace } from "./useLiveWorkspace";
import { useOpenableSections } from "./useOpenableSections";

/** Stands around the sections of an event's workspace, and stays while they change. */
export function WorkspaceFrame() {
  // Show callers see the running show alone, and everybody else the refusal of the page.
  return useMay("event.workspace") ? <Workspace /> : <Outlet />;
}

function Workspace() {
  const { eventId } = useWorkspace();
  useLiveWorkspace(eventId);
  useQuery({ ...presenceQuery(eventId), enabled: isWorkspaceLive });
  const overview = useQuery(overviewQuery(eventId));
  const exported = listExport.use();
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-x-8 tw:gap-y-4 tw:lg:grid-cols-[176px_minmax(0,1fr)]">
      <SectionList />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
        <LoadStatePanel
          // The sections load by themselves; without this they only lack what follows from the event's type.
          loadState={{ status: overview.isError ? "partial" : "ready", failed: ["listEventVerticals"] }}
          onRetry={overview.refetch}
        />
        <Outlet />
      </div>
      {exported && <ListExportDialog of={exported} onClose={() => listExport.set(null)} />}
      <ExportDownloadFromLink eventId={eventId} />
      <EditConflictDialog conflict={editConflict.use()} onClose={() => editConflict.set(null)} />
    </div>
  );
}

function SectionList() {
  const { t } = useTranslation("eventOps");
  const { eventId } = useWorkspace();
  const { pathname } = useLocation();
  // On a phone the list is open for one choice.
  const [openAt, setOpenAt] = useState("");
  const isOpen = openAt === pathname;

  return (
    <div>
      <Button
        variant="tertiary"
        className="tw:lg:hidden"
        aria-expanded={isOpen}
        aria-controls="workspace-sections"
        startIcon={<Icon name="dots-grid" size={16} />}
        onClick={() => setOpenAt(isOpen ? "" : pathname)}
      >
        {t("nav.label")}
      </Button>
      <nav
        id="workspace-sections"
        aria-label={t("shell.title")}
        data-walkthrough="em-sections"
        className={cn("tw:flex tw:flex-col tw:gap-0.5 tw:max-lg:mt-2", !isOpen && "tw:max-lg:hidden")}
      >
        {useOpenableSections().map((key) => {
          const to = sectionAddress(eventId, key);
          const isCurrent = isAtOrBelow(pathname, to);
          return (
            <Link
              key={key}
              to={to}
              aria-current={isCurrent ? "page" : undefined}
              className={cn(
                "tw:rounded-control tw:px-3 tw:py-1.5 tw:text-sm tw:font-medium tw:text-ink-soft tw:hover:bg-hover tw:hover:text-ink tw:pointer-coarse:py-3",
                isCurrent && "tw:bg-ink/8 tw:text-ink tw:hover:bg-ink/8",
              )}
            >
              {t(`sections.${key}`)}
            </Link>
          );
        })}
      </nav>
    </div>
  );
}
