/*
 * Shows signed-in promoters their commission at one event in three cards: terms, totals and single
 * entries. One record supplies the first two, and the third reads its own pages from a path below
 * the record's. If commission isn't available, one card says so instead, still with the way to all
 * events.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { recordQuery } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { myCommissionWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CommissionNotEarnedList, CommissionTermsSummary, CommissionTotalsBlock } from "./commission/commission-blocks";
import { parsePromoterCommissionError } from "./commission/commission-failures";
import { myCommissionPath } from "./commission-paths";
import { PromoterCommissionPerson } from "./commission/commission-records";
import { EarningsLinesTable } from "./commission/EarningsLinesTable";

const { anchors } = myCommissionWalkthrough;

/** What the signed-in promoter earns at one event, which sells in these currencies. */
export function MyCommissionView({ eventId, currencies }: { eventId: string; currencies: string[] }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "myCommission" });
  const path = myCommissionPath("events", eventId);
  // With a stale time of 0, a cached record is read again when the view opens, so the totals
  // follow recent sales.
  const mine = useQuery({ ...recordQuery({ path, of: PromoterCommissionPerson }), staleTime: 0 });
  // The walkthrough points at the cards, which aren't rendered before the record is there.
  useWalkthrough(myCommissionWalkthrough, { enabled: !!mine.data });
  // Made once for two places: the card for unavailable commission and the terms card.
  const allEvents = (
    <Button as={Link} to="/my-commission" variant="tertiary" size="xs">
      {t("allEvents")}
    </Button>
  );

  // Checked ahead of LoadState, which would show this error as a failed load. Here it is an answer
  // with a text of its own.
  if (parsePromoterCommissionError(mine.error).code === "not_available")
    return (
      <Card>
        <EmptyState
          iconName="cash-money"
          title={t("notAvailableTitle")}
          description={t("notAvailableBody")}
          actions={allEvents}
        />
      </Card>
    );
  return (
    <LoadState of={mine} failedTitle={t("loadFailed")}>
      {({ commission: { source, structure }, totals, notEarned }) => {
        // If the event sells in EUR and CHF and the structure covers EUR, CHF is passed on as
        // uncovered. Without a structure the list is empty and no currency is reported. The
        // summary gets a currency of its own only where the event sells in exactly one.
        const covered = structure?.currencies.map(({ code }) => code) ?? [];
        return (
          <>
            <Card title={t("terms")} rightAction={allEvents} data-walkthrough={anchors.myTerms}>
              {source === "collective" ? (
                <p>{t("paidToCollective")}</p>
              ) : (
                <CommissionTermsSummary
                  isMine
                  terms={structure?.terms}
                  currency={currencies.length === 1 ? currencies[0] : undefined}
                  uncoveredCurrencies={covered.length ? currencies.filter((code) => !covered.includes(code)) : []}
                />
              )}
            </Card>
            <Card
              title={t("totals")}
              data-walkthrough={anchors.myTotals}
              contentClassName="tw:flex tw:flex-col tw:gap-4"
            >
              <CommissionTotalsBlock totals={totals} emptyText={t("noTotals")} />
              <CommissionNotEarnedList notEarned={notEarned} isMine />
            </Card>
            <Card title={t("lines")} data-walkthrough={anchors.myLines}>
              <EarningsLinesTable
                path={`${path}/entries`}
                emptyTitle={t("noLinesTitle")}
                emptyText={t("noLinesBody")}
              />
            </Card>
          </>
        );
      }}
    </LoadState>
  );
}
