/*
 * Shows a shared recap to whoever opens its link, with the token in the address as the key to it.
 * The token drives the query, and the query's event gives the title, the days and the place. A
 * missing token or a refused request leads to a notice that the link is gone, while other states
 * are left to ReportState.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useDocumentTitle } from "@/kernel/document-title";
import { useFormat } from "@/kernel/format/useFormat";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { SharedPage } from "@/kernel/frame/SharedPage";
import { usePreparingReportQuery } from "../usePreparingReportQuery";
import { ReportState } from "../ReportState";
import { sharedRecapQuery } from "./recap";
import { RecapReport } from "./RecapReport";

const LONG_DAY = { weekday: "short", day: "numeric", month: "long", year: "numeric", fallback: "" } as const;

export function PublicRecapPage() {
  const { t } = useTranslation("events", { keyPrefix: "recap" });
  const format = useFormat();
  const token = useParams().token?.trim() ?? "";
  // Without a token nothing is requested. A staleTime of 0 makes a kept answer stale at once, so
  // an earlier visit doesn't stand in for asking again whether the link still works.
  const recap = usePreparingReportQuery({ ...sharedRecapQuery(token), tenant: token, enabled: !!token, staleTime: 0 });
  const event = recap.data?.event;
  useDocumentTitle(event ? `${t("title")} - ${event.name}` : t("title"));

  // The set merges equal texts, so an event that starts and ends on one day shows that day once. A
  // missing day takes the empty fallback and is filtered out.
  const days = new Set([event?.startDate, event?.endDate].map((day) => format.venueDay(day, LONG_DAY)).filter(Boolean));
  const place = [event?.venue, event?.city].filter(Boolean).join(", ");
  const texts = { loading: t("shared.loading"), loadError: t("loadError"), notAvailable: t("notAvailable") };
  return (
    <SharedPage>
      {!token || recap.problem?.isRefusal ? (
        <PageNotice iconName="link" title={t("shared.goneTitle")}>
          {t("shared.goneBody")}
        </PageNotice>
      ) : (
        <DashboardSectionShell
          title={event?.name || t("title")}
          documentTitle=""
          subtitle={[[...days].join(" – "), place].filter(Boolean).join(" · ")}
        >
          <ReportState of={recap} texts={texts}>
            {(report) => <RecapReport recap={report} />}
          </ReportState>
        </DashboardSectionShell>
      )}
    </SharedPage>
  );
}
