/*
 * Chooses between three views of the proposals: a note that access is missing, the applications on
 * their own, or the applications as the first of several tabs. The permission to manage the
 * schedule is checked before anything else is shown, and the event's verticals decide which
 * further lists there are.
 */
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { useWorkspace } from "@/workspace/useWorkspace";
import { APPLICATION_LISTS } from "../list-views";
import { ApplicationsReview } from "./ApplicationsReview";

/** What people propose for the event; at film festivals also its films and who judges them. */
export function ProposalsSection() {
  const { t } = useTranslation("eventApplications");
  const { permissions, verticals } = useWorkspace();
  // Each list tells for itself whether it is offered, so a new one needs no change here.
  const lists = APPLICATION_LISTS.filter(({ isOffered }) => isOffered({ verticals }));
  if (!permissions.canManageSchedule)
    return (
      <DashboardSectionShell title={t("title")}>
        <EmptyState iconName="microphone-2" title={t("title")} description={t("states.noAccess")} />
      </DashboardSectionShell>
    );
  // Without further lists there is nothing to switch between, so the review stands alone, without
  // isView and without this shell.
  if (!lists.length) return <ApplicationsReview />;
  return (
    <DashboardSectionShell
      title={t("title")}
      tabsParameter="view"
      tabs={[
        { value: "applications", label: t("title"), content: <ApplicationsReview isView /> },
        ...lists.map(({ value, label, Content }) => ({ value, label: t(label), content: <Content /> })),
      ]}
    />
  );
}
