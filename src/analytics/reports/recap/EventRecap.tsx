/*
 * Shows the recap of the open event to a signed-in user. Access to sales analytics decides whether
 * the recap is requested and whether the report or a notice fills the page. A second permission
 * decides on the card for sharing links.
 */
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { eventRecapWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { hasResourcePermission } from "@/kernel/roles/event-permissions";
import { canSeeSalesAnalytics } from "@/kernel/roles/sales-analytics-access";
import { useAppSelector } from "@/kernel/store/store";
import { usePreparingReportQuery } from "../usePreparingReportQuery";
import { ReportState } from "../ReportState";
import { recapQuery } from "./recap";
import { RecapLinks } from "./RecapLinks";
import { RecapReport } from "./RecapReport";

export function EventRecap() {
  const { t } = useTranslation("events", { keyPrefix: "recap" });
  const event = useOpenEvent();
  const user = useAppSelector((state) => state.auth.user);
  const enabled = canSeeSalesAnalytics({ event, user });
  // The hook has to run on every render, so a user without access is kept from the request by
  // enabled and not by an early return.
  const recap = usePreparingReportQuery({ ...recapQuery(event.id), tenant: event.id, enabled });
  // The walkthrough points at anchors inside the report, which aren't on the page until there is
  // data.
  useWalkthrough(eventRecapWalkthrough, { enabled: !!recap.data });

  // The role on this event is put over whatever resourceRole the user record carries, so the
  // permission is judged for this event.
  const mayShare = hasResourcePermission({ ...user, resourceRole: event.self?.role }, "event_recap_links:manage");
  const texts = {
    loading: t("loading"),
    loadError: t("loadError"),
    notAvailable: t("notAvailable"),
    notForRole: t("notForYourRole"),
  };
  return (
    <DashboardSectionShell
      title={t("title")}
      documentTitle={`${t("title")} - ${event.displayName}`}
      subtitle={enabled && t("subtitle")}
    >
      {enabled ? (
        <>
          <ReportState of={recap} texts={texts}>
            {(report) => <RecapReport recap={report} />}
          </ReportState>
          {mayShare && <RecapLinks eventId={event.id} />}
        </>
      ) : (
        <Callout role="status">{t("notAvailableYet")}</Callout>
      )}
    </DashboardSectionShell>
  );
}
