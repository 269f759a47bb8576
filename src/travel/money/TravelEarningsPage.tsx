/*
 * Wraps the earnings form of TravelReportPanel in a dashboard section and ties it to the signed-in
 * user.
 */
import { useTranslation } from "react-i18next";
import { useAppSelector } from "@/kernel/store/store";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { travelEarningsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { TravelReportPanel } from "./TravelReportPanel";

/** What hotels and flights have earned, for the platform's own staff. */
export function TravelEarningsPage() {
  const { t } = useTranslation("travelReports");
  // The id is "" while no user is in the store. As it is also the panel's key, a change of user
  // remounts the panel and drops the choices made in its form.
  const userId = useAppSelector(({ auth }) => auth.user?.id ?? "");
  useWalkthrough(travelEarningsWalkthrough);
  return (
    <DashboardSectionShell title={t("earningsTitle")} subtitle={t("staffDescription")} width="focused">
      <TravelReportPanel key={userId} mode="earnings" actorId={userId} />
    </DashboardSectionShell>
  );
}
