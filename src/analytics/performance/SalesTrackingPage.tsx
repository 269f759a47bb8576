/*
 * Shows an event's ticket and add-on sales to whoever opens the page with a token from the
 * address. The answer is parsed into one record, polled through a query and handed to the same
 * kind of breakdown tables that take performance rows elsewhere. The query's data steers the page:
 * undefined is loading or a first failure, null is a refused token, and a record is drawn even
 * when a later refresh fails, with a warning above it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { numberOrNull } from "@/kernel/api/fallback-fields";
import { isPassingFailure } from "@/kernel/api/failures";
import { flag, list, parse, record, text, type Infer } from "@/kernel/api/record";
import { useDocumentTitle } from "@/kernel/document-title";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { SharedPage } from "@/kernel/frame/SharedPage";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { fetchTrackingDataByToken } from "@/tickets/sales-tracking-service";
import { AddOnBreakdownRow, ReleaseBreakdownRow } from "../performance-service";
import { NothingYet } from "./cards/card";
import { AddOnBreakdownComponent } from "./tables/AddOnBreakdownComponent";
import { ReleaseBreakdownComponent } from "./tables/ReleaseBreakdownComponent";

/**
 * The two breakdowns reuse the row shapes of the performance sections, so a change to those shapes
 * also changes what this page accepts.
 */
const TrackedSales = record({
  event: record({ displayName: text, currency: record({ currency: text }) }),
  ticketTypes: list(record({ id: text, slotGroupId: text, stock: numberOrNull })),
  releaseBreakdown: list(ReleaseBreakdownRow),
  addOnBreakdown: list(AddOnBreakdownRow),
  hideDateBreakdowns: flag,
});

/** Null for a token that the server refuses: that takes the figures off the screen and ends the polling. */
async function readTrackedSales(token: string) {
  // Parsing happens inside the try as well, so its failures are sorted by the same test as those
  // of the request.
  try {
    return parse(TrackedSales, await fetchTrackingDataByToken(token));
  } catch (failure) {
    // Rethrown, the failure puts the query in its error state but leaves the last good data in
    // place, which is what the stale warning relies on. Returning null here would replace the
    // figures with the notice.
    if (isPassingFailure(failure)) throw failure;
    return null;
  }
}

export function SalesTrackingPage() {
  const { t } = useTranslation("events", { keyPrefix: "performance.tracking" });
  const { token = "" } = useParams();
  const sales = useQuery({
    queryKey: ["sales-tracking", token],
    queryFn: () => readTrackedSales(token),
    // Polling needs data: it starts after the first successful read, goes on through passing
    // failures because the old record is kept, and stops at null.
    refetchInterval: ({ state }) => !!state.data && 10_000,
    gcTime: 0,
  });
  const name = sales.data?.event.displayName;
  useDocumentTitle(t("title"), name);

  return (
    <SharedPage>
      {sales.data === null ? (
        <PageNotice iconName="link" title={t("goneTitle")}>
          {t("goneText")}
        </PageNotice>
      ) : (
        <DashboardSectionShell title={name || t("title")} subtitle={sales.data && t("subtitle")}>
          {sales.data && sales.isError && (
            <Callout role="alert" iconName="warning">
              {t("stale")}
            </Callout>
          )}
          <LoadState of={sales}>{(tracked) => tracked && <Breakdowns {...tracked} />}</LoadState>
        </DashboardSectionShell>
      )}
    </SharedPage>
  );
}

/**
 * `link` is what remains of the record, at present `hideDateBreakdowns`. A field added to
 * `TrackedSales` would reach both tables as a prop unless it is taken out here.
 */
function Breakdowns({ event, ticketTypes, releaseBreakdown, addOnBreakdown, ...link }: Infer<typeof TrackedSales>) {
  const { t } = useTranslation("events");
  const shared = { ...link, currency: event.currency.currency, hideGross: true };
  return (
    <>
      <SectionHeader title={t("common:tickets")} />
      {releaseBreakdown.length > 0 ? (
        <ReleaseBreakdownComponent {...shared} data={releaseBreakdown} tickets={ticketTypes} showPieChart={false} />
      ) : (
        <NothingYet of="sales" />
      )}
      <SectionHeader title={t("performance.addOns")} className="tw:mt-4" />
      {addOnBreakdown.length > 0 ? (
        <AddOnBreakdownComponent {...shared} data={addOnBreakdown} />
      ) : (
        <NothingYet of="addOns" />
      )}
    </>
  );
}
