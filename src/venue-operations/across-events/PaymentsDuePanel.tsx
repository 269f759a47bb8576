/*
 * Shows the outstanding payments of one brand: a total for each currency on top, then the payments
 * themselves, each with a link to the payments view of its event's contracts. The whole answer
 * arrives in one request, and the panel only decides how many of its rows to draw. The totals are
 * taken from the answer and not summed from the rows, so they stay the same however many rows are
 * showing.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useVenueWork } from "../work/venue-work";
import { eventContractsPath, paymentsDueQuery } from "./contracts";

/**
 * Both the number of rows at the start and the step by which each press adds more.
 */
const AT_ONCE = 50;

/** What the brand owes at all of its events. */
export function PaymentsDuePanel() {
  // For the kind of payment t gets two keys and uses the first that has a text, so a kind without
  // its own wording reads as payments.what.other.
  const { t } = useTranslation("eventContracts");
  const { money, day } = useFormat();
  const nameOf = useDistinctNames();
  const payments = useQuery(paymentsDueQuery(useVenueWork().brandId));
  // Counts rows, not pages, and lives only as long as the panel: after leaving and coming back the
  // list starts at 50 again.
  const [shown, setShown] = useState(AT_ONCE);
  return (
    <Card title={t("hub.paymentsTitle")}>
      <LoadState
        of={payments}
        failedTitle={t("errors.load")}
        isEmpty={({ items }) => !items.length}
        empty={<p className="tw:text-ink-soft">{t("hub.paymentsEmpty")}</p>}
      >
        {({ items, totals, truncated }) => (
          <>
            <ul className="tw:mb-2 tw:flex tw:flex-wrap tw:gap-x-8 tw:gap-y-1 tw:tabular-nums">
              {totals.map(({ currency, outstandingCents, overdueCents }) => (
                <li key={currency}>
                  <span className="tw:text-lg tw:font-semibold">
                    {t("payments.stillOwed", { amount: money(outstandingCents, currency) })}
                  </span>{" "}
                  {overdueCents > 0 && (
                    <span className="tw:text-danger">
                      {t("payments.overdueAmount", { amount: money(overdueCents, currency) })}
                    </span>
                  )}
                </li>
              ))}
            </ul>
            <RecordList>
              {items.slice(0, shown).map((item) => (
                <RecordRow
                  key={item.key}
                  title={[
                    item.payee || t("payments.unnamed"),
                    t([`payments.what.${item.what}`, "payments.what.other"]) + (item.poNumber && ` ${item.poNumber}`),
                  ].join(" · ")}
                  notes={[
                    nameOf({ id: item.eventId, displayName: item.eventName }),
                    money(item.outstandingCents, item.currency),
                    item.dueDate ? t("payments.dueOn", { date: day(item.dueDate) }) : t("payments.noDueDate"),
                  ]}
                >
                  <StatusBadge status={item.state} texts="eventContracts:payments.state" />
                  <Button
                    as={Link}
                    to={`${eventContractsPath(item.eventId)}?view=payments`}
                    size="sm"
                    variant="tertiary"
                  >
                    {t("hub.open")}
                  </Button>
                </RecordRow>
              ))}
            </RecordList>
            <ShowMoreButton
              of={{
                hasMore: items.length > shown,
                isLoadingMore: false,
                // No request is made here, which is why isLoadingMore is fixed at false. With 120
                // payments shown goes 50, 100, 150: after the first press 120 > 100 keeps the
                // button, after the second 120 > 150 is false and it goes. The slice simply ends
                // at the last item when shown is larger.
                showMore: () => setShown(shown + AT_ONCE),
              }}
              label={t("hub.more")}
            />
            {truncated && <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{t("hub.paymentsTruncated")}</p>}
          </>
        )}
      </LoadState>
    </Card>
  );
}
