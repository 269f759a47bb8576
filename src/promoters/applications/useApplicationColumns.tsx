/*
 * Builds the columns of the applications table for the status being viewed. Each column goes
 * through one helper that ties its key to its title, and the cells read straight from the row. The
 * status decides which date the last column shows, and the caller decides whether rows name their
 * event or the applicant's location.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { DataTableColumn } from "@/kit/table/column";
import { PersonCell } from "@/kit/table/PersonCell";
import { applicantNameOf, locationOf, type PromoterApplication } from "./application";
import { ScreeningBadge, SocialLinks, UpdatedBadge } from "./application-marks";

type Column = DataTableColumn<PromoterApplication>;

export function useApplicationColumns(status: string, namesEvents: boolean): Column[] {
  // The prefix applies to each key here, so `t("none")` reads "table.none".
  const { t } = useTranslation("promoterApplications", { keyPrefix: "table" });
  const format = useFormat();
  // `more` is spread last, so a column's own settings go before the shared ones.
  const column = (key: string, render: Column["render"], more?: Partial<Column>) => ({
    key,
    title: t(key),
    render,
    ...more,
  });
  // The name and the getter are chosen together so that heading and date can't disagree. A status
  // other than "applied" and "needs_info" falls to the decision date.
  const [since, timeOf] =
    status === "applied"
      ? ["applied", (row: PromoterApplication) => row.appliedAt]
      : status === "needs_info"
        ? ["asked", (row: PromoterApplication) => row.infoRequest?.requestedAt]
        : ["decided", (row: PromoterApplication) => row.decidedAt];
  return [
    column(
      "person",
      (row) => (
        <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
          <PersonCell variant="condensed" name={applicantNameOf(row)} email={row.applicant.email} />
          {row.updatedAfterRequest && (
            <span className="tw:shrink-0">
              <UpdatedBadge />
            </span>
          )}
        </div>
      ),
      { width: "minmax(240px, 2fr)" },
    ),
    namesEvents
      ? column("event", (row) => row.eventName || t("none"))
      : column("location", (row) => locationOf(row) || t("none")),
    column("audience", (row) => format.number(row.audienceSize), { align: "right" }),
    column("expectedSales", (row) => format.number(row.expectedSales), { align: "right" }),
    column("social", (row) => <SocialLinks links={row.socialProfiles} />, { width: "minmax(136px, 1fr)" }),
    column("orin", (row) => <ScreeningBadge screening={row.screening} showsReasons />, {
      width: "minmax(132px, 1fr)",
      isMobileSummary: true,
    }),
    column(since, (row) => format.day(timeOf(row)), {
      // The mobile form carries its own label: for "applied" the key is "table.appliedOn".
      renderMobile: (row) => t(`${since}On`, { date: format.day(timeOf(row)) }),
      isMobileSummary: true,
      className: "tw:whitespace-nowrap",
    }),
  ];
}
