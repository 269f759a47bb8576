/*
 * Shows an event's membership plans and their usage as two tabs, with a link to the page for a new
 * plan. The open event is read once here and handed down, so both tabs and the link speak of the
 * same event.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { MembershipPlans } from "./MembershipPlans";
import { membershipPage } from "./memberships";
import { MembershipUsage } from "./MembershipUsage";

export function EventMembership() {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  // The plans need the whole event, the usage just its id.
  const event = useOpenEvent();
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        <Button as={Link} to={`${membershipPage(event.id)}/new`} startIcon={<Icon name="plus" />}>
          {t("addMembership")}
        </Button>
      }
      tabs={[
        { value: "plans", label: t("plansTitle"), content: <MembershipPlans event={event} /> },
        { value: "usage", label: t("usageTitle"), content: <MembershipUsage eventId={event.id} /> },
      ]}
    />
  );
}
