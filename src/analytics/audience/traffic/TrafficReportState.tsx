/*
 * Chooses the wording for a report's loading, error and refusal states, then leaves the rendering
 * to `ReportState`.
 */
import type { ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { reportProblemOf } from "../../report-problem";
import { ReportState } from "../../reports/ReportState";

interface TrafficReportStateProps<Report> extends Omit<ComponentProps<typeof ReportState<Report>>, "texts"> {
  /**
   * Also the prefix of the translation keys for loading and failure, so each name needs both
   * texts.
   */
  report: "campaigns" | "funnel";
}

/** `ReportState` in the traffic page's words. */
export function TrafficReportState<Report>({ report, ...state }: TrafficReportStateProps<Report>) {
  const { t } = useTranslation("trafficCampaigns");
  // A rate limit replaces both error texts, the one for a report that failed to load and the one
  // for older figures still on display.
  const isLimited = reportProblemOf(state.of.error)?.kind === "rateLimited";
  const texts = {
    loading: t(`${report}.loading`),
    loadError: t(isLimited ? "rateLimited" : `${report}.loadError`),
    stale: t(isLimited ? "rateLimited" : "staleAfterError"),
    notAvailable: t("notAvailable"),
    notForRole: t("notAllowed"),
  };
  return <ReportState {...state} texts={texts} />;
}
