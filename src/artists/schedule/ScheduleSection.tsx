/*
 * Builds the schedule page from a list of views, each with an address value, a label and a
 * component. The views the workspace doesn't qualify for are filtered out, and the rest become
 * tabs in the order of the list. The notice about an unpublished line-up stands apart from the
 * tabs and is shown only to those who may manage the schedule.
 */
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { sessionsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { SCHEDULE_LISTS } from "@/site/list-views";
import { useWorkspace } from "@/workspace/useWorkspace";
import { UnpublishedLineupNotice } from "../UnpublishedLineupNotice";
import { SessionsAgenda } from "../sessions/SessionsAgenda";
import { VerticalScheduleLayout } from "./VerticalScheduleLayout";

interface ScheduleView {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  /**
   * Rendered without props, so a view has to fetch what it needs by itself.
   */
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

export function ScheduleSection() {
  const { t } = useTranslation();
  const workspace = useWorkspace();
  // A view without isOffered gives undefined, which ?? turns into true, while a returned false
  // stays false. With || instead, a refused view would still be shown.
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
      {workspace.permissions.canManageSchedule && <UnpublishedLineupNotice />}
      {views.length === 1 && <VerticalScheduleLayout />}
    </DashboardSectionShell>
  );
}
