import { useQuery } from "@tanstack/react-query";
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { sessionsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { SCHEDULE_LISTS } from "@/site/list-views";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { pendingQuery } from "../lineup/lineup";
import { SessionsAgenda } from "../sessions/SessionsAgenda";
import { VerticalScheduleLayout } from "./VerticalScheduleLayout";

interface ScheduleView {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  Content: ComponentType;
  /** Left out where every event has the view. */
  isOffered?: (workspace: ReturnType<typeof useWorkspace>) => boolean;
}

/** In the order of their tabs. An event with one view has no tabs. */
const VIEWS: ScheduleView[] = [
  {
    value: "schedule",
    label: "eventManagement:schedule.views.schedule",
    Content: VerticalScheduleLayout,
  },
  { value: "sessions", label: "eventSessions:views.sessions", Content: SessionsAgenda },
  ...SCHEDULE_LISTS,
];

/** Whoever moves a set, a talk or a session learns that the public still reads the old times. */
function UnpublishedNotice() {
  const { t } = useTranslation("eventLineup");
  const { eventId, sectionName } = useWorkspace();
  const review = useQuery(pendingQuery(eventId)).data;
  if (!review?.isLive || !review.changes.hasChanges) return null;
  return (
    <Callout>
      {t("pending.changes", { count: review.changes.entries.length })}
      <Button as={Link} to={sectionAddress(eventId, "lineup")} size="sm" variant="tertiary">
        {sectionName("lineup")}
      </Button>
    </Callout>
  );
}

export function ScheduleSection() {
  const { t } = useTranslation();
  const workspace = useWorkspace();
  const views = VIEWS.filter(({ isOffered }) => isOffered?.(workspace) ?? true);
  return (
    <DashboardSectionShell
      title={workspace.sectionName("schedule")}
      tabs={
        views.length > 1
          ? views.map((view) => ({ ...view, label: t(view.label), content: <view.Content /> }))
          : undefined
      }
      tabsParameter="view"
      tabsWalkthroughId={sessionsWalkthrough.anchors.views}
    >
      {workspace.permissions.canManageSchedule && <UnpublishedNotice />}
      {views.length === 1 && <VerticalScheduleLayout />}
    </DashboardSectionShell>
  );
}
