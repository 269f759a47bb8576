/*
 * Draws the schedule page from a table of views, filtered by the workspace and chosen by `view` in
 * the address. The chosen view supplies the buttons at the title; the contents go into the tabs,
 * or straight into the page if there is one view.
 */
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { sessionsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { SCHEDULE_LISTS } from "@/site/list-views";
import { useWorkspace } from "@/workspace/useWorkspace";
import { ScheduleActions } from "./schedule/ScheduleActions";
import { VerticalScheduleLayout } from "./schedule/VerticalScheduleLayout";
import { AddSessionButton, SessionsAgenda } from "./sessions/SessionsAgenda";

interface ScheduleView {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  Content: ComponentType;
  /** The buttons at the page's title. */
  Actions?: ComponentType;
  /** Left out where every event has the view. */
  isOffered?: (workspace: ReturnType<typeof useWorkspace>) => boolean;
}

/** In the order of their tabs. An event with one view has no tabs. */
const VIEWS: ScheduleView[] = [
  {
    value: "schedule",
    label: "eventManagement:schedule.views.schedule",
    Content: VerticalScheduleLayout,
    Actions: ScheduleActions,
  },
  { value: "sessions", label: "eventSessions:views.sessions", Content: SessionsAgenda, Actions: AddSessionButton },
  ...SCHEDULE_LISTS,
];

export function ScheduleSection() {
  const { t } = useTranslation();
  const workspace = useWorkspace();
  // A view without `isOffered` yields undefined, which `??` turns into true.
  const views = VIEWS.filter(({ isOffered }) => isOffered?.(workspace) ?? true);
  // The parameter must be the same as `tabsParameter` below, or the buttons could belong to
  // another view than the open tab.
  const [selected] = useAddressTab(views, undefined, "view");
  // The `!` relies on `selected` being the value of an offered view. The list is never empty, as
  // "schedule" has no `isOffered`.
  const { Actions, Content } = views.find(({ value }) => value === selected)!;
  return (
    <DashboardSectionShell
      title={workspace.sectionName("schedule")}
      actions={Actions && <Actions />}
      tabs={
        views.length > 1
          ? views.map((view) => ({ ...view, label: t(view.label), content: <view.Content /> }))
          : undefined
      }
      tabsParameter="view"
      tabsWalkthroughId={sessionsWalkthrough.anchors.views}
    >
      {views.length === 1 && <Content />}
    </DashboardSectionShell>
  );
}
