/*
 * Shows a brand's travel payouts, either as a filtered list or as the bookings behind one of them.
 * The open payout's id comes from useOpenRecord and decides which of the two is drawn, while a
 * missing permission replaces both with a notice. Both views read page by page through CursorPages
 * and pass the payouts they get through newestPayout, so the list and the opened payout show the
 * same state. The user's id goes into the reads along with the brand's.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useMay } from "@/kernel/roles/useMay";
import { useAppSelector } from "@/kernel/store/store";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { brandTravelPayoutsWalkthrough as tour } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CursorPages } from "./cursor-pages";
import {
  newestPayout,
  payoutFailure,
  payoutItemPages,
  payoutPages,
  payoutState,
  travelPayoutLink,
  type TravelPayout,
} from "./payouts";

/** What a brand has earned on travel bookings. */
export function BrandTravelPayoutsPage() {
  const { t } = useTranslation("travelPayouts");
  const { t: travel } = useTranslation("organisationTravel");
  const { id: brandId } = useOpenBrand();
  // An empty string stands in while no user is held, so the reads below get a string in either
  // case.
  const actorId = useAppSelector(({ auth }) => auth.user?.id ?? "");
  // Asked before anything is drawn: without this right neither view mounts, so neither starts a
  // read.
  const isOpen = useMay("brand.teamTravel");
  // The id is the only switch between list and detail: open sets it from a clicked row, and close,
  // behind the back link, returns to the list.
  const { id: payoutId, open, close } = useOpenRecord("payout");
  const back = { to: `/brand/${brandId}/travel-payouts`, label: t("back"), onClick: close };
  // Hooks must run in the same order on each render, so the tour is switched off by its option and
  // not by skipping the call.
  useWalkthrough(tour, { enabled: isOpen });
  // The keys make React build a view anew when its payout, user or brand changes. State such as
  // chosen filters doesn't carry over from one brand to the next.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("description")}
      back={payoutId ? back : undefined}
      width="focused"
    >
      {!isOpen ? (
        <EmptyState iconName="airplane" title={travel("notAvailableYet")} />
      ) : payoutId ? (
        <PayoutBookings key={payoutId} {...{ actorId, brandId, payoutId }} />
      ) : (
        <Payouts key={actorId + brandId} {...{ actorId, brandId }} onOpen={open} />
      )}
    </DashboardSectionShell>
  );
}

/**
 * What both views need for their reads; each adds its own part, a callback or a payout id.
 */
interface PayoutsProps {
  actorId: string;
  brandId: string;
}

/**
 * These values are sent as the filter and serve as translation keys for their labels, so a new one
 * needs a text as well.
 */
const STATUSES = ["pending", "processing", "paid", "failed", "cancelled"];
/**
 * Codes are shown as they are, without a translation.
 */
const CURRENCIES = ["GBP", "EUR", "USD"];

function Payouts({ actorId, brandId, onOpen }: PayoutsProps & { onOpen: (id: string) => void }) {
  const { t } = useTranslation("travelPayouts");
  const format = useFormat();
  // Also used, as JSON, for the key of the pages below. Another filter mounts them anew, so a
  // cursor from the earlier selection can't be used with the new one. A cleared filter is
  // undefined, which JSON leaves out: clearing the only one gives "{}" again, as at the start.
  const [filters, setFilters] = useState<{ status?: string; currency?: string }>({});
  // Separates "nothing matches" from "nothing yet": with either filter set, an empty result gets
  // the first text and no further description.
  const isNarrowed = !!(filters.status ?? filters.currency);
  // The select takes the whole option as its value, so the chosen one is looked up in this list by
  // its value, with null for none.
  const statuses = STATUSES.map((value) => ({ value, label: t(value) }));
  const currencies = CURRENCIES.map((value) => ({ value, label: value }));
  return (
    <div data-walkthrough={tour.anchors.payouts}>
      <div className="tw:mb-3 tw:flex tw:flex-wrap tw:gap-2">
        <Select
          isClearable
          className="tw:w-44"
          ariaLabel={t("status")}
          placeholder={t("allStatuses")}
          options={statuses}
          value={statuses.find(({ value }) => value === filters.status) ?? null}
          onChange={(option) => setFilters({ ...filters, status: option?.value })}
        />
        <Select
          isClearable
          className="tw:w-44"
          ariaLabel={t("currency")}
          placeholder={t("allCurrencies")}
          options={currencies}
          value={currencies.find(({ value }) => value === filters.currency) ?? null}
          onChange={(option) => setFilters({ ...filters, currency: option?.value })}
        />
      </div>
      <CursorPages
        key={JSON.stringify(filters)}
        {...payoutPages(actorId, brandId, filters)}
        failureText={(failure) => t(payoutFailure(failure))}
        labels={{ previous: t("previous"), next: t("next") }}
        isEmpty={({ rows }) => !rows.length}
        empty={
          <EmptyState
            iconName="payments"
            title={t(isNarrowed ? "noMatch" : "empty")}
            description={!isNarrowed && t("emptyBody")}
          />
        }
      >
        {({ rows }) => (
          <DataTable
            aria-label={t("title")}
            data={rows.map((payout) => newestPayout(actorId, brandId, payout))}
            getRowId={({ id }) => id}
            onRowClick={({ id }) => onOpen(id)}
            columns={[
              {
                key: "amount",
                title: t("amount"),
                width: "minmax(180px, 2fr)",
                // A payout without a creation time shows its amount with no day below it.
                render: (payout) => (
                  <NotedCell notes={payout.createdAt && format.day(payout.createdAt)}>
                    <span className="tw:font-medium tw:text-ink tw:tabular-nums">{amountOf(payout)}</span>
                  </NotedCell>
                ),
              },
              {
                key: "status",
                title: t("status"),
                isMobileSummary: true,
                // The rows have already been through newestPayout, so the badge shows the same
                // state as the opened payout.
                render: (payout) => <PayoutBadge payout={payout} />,
              },
            ]}
          />
        )}
      </CursorPages>
    </div>
  );
}

/**
 * Joins the two as they were sent, without rounding or local number style: 120.50 and GBP give
 * "120.50 GBP". Payouts and their single bookings both have these two fields, so it also serves as
 * a column's render.
 */
const amountOf = ({ amount, currency }: Pick<TravelPayout, "amount" | "currency">) => `${amount} ${currency}`;

/**
 * One state picks both the colour and the text. It comes from payoutState and not straight from
 * the status field, so the two can't disagree.
 */
function PayoutBadge({ payout }: { payout: TravelPayout }) {
  const { t } = useTranslation("travelPayouts");
  return <StatusBadge status={payoutState(payout)} text={t(payoutState(payout))} />;
}

/**
 * The payout itself arrives with each page of its bookings. The pages are therefore never called
 * empty: a payout without bookings still shows its card, amount and badge, with a line of text in
 * place of the table. Rows are identified by their position on the page.
 */
function PayoutBookings({ actorId, brandId, payoutId }: PayoutsProps & { payoutId: string }) {
  const { t } = useTranslation("travelPayouts");
  return (
    <CursorPages
      {...payoutItemPages(actorId, brandId, payoutId)}
      failureText={(failure) => t(payoutFailure(failure))}
      labels={{ previous: t("previous"), next: t("next") }}
      isEmpty={() => false}
      empty={null}
    >
      {({ rows, payout }) => (
        <Card
          title={amountOf(newestPayout(actorId, brandId, payout))}
          data-walkthrough={tour.anchors.bookings}
          rightAction={<PayoutBadge payout={newestPayout(actorId, brandId, payout)} />}
        >
          {rows.length ? (
            <DataTable
              aria-label={t("booking")}
              data={rows}
              getRowId={(_, at) => String(at)}
              columns={[
                {
                  key: "booking",
                  title: t("booking"),
                  width: "minmax(220px, 3fr)",
                  render: (item) => {
                    // Some items have no page to lead to; their name is then plain text.
                    const link = travelPayoutLink(item);
                    // The second argument is the fallback, so a booking type without a translation
                    // appears as it was sent.
                    const name = t(`bookingTypes.${item.bookingType}`, item.bookingType);
                    return (
                      <NotedCell notes={[item.eventName, item.bookingRef]}>
                        {link ? <RowLink to={link}>{name}</RowLink> : name}
                      </NotedCell>
                    );
                  },
                },
                { key: "amount", title: t("amount"), isMobileSummary: true, render: amountOf },
              ]}
            />
          ) : (
            <p className="tw:text-ink-soft">{t("noBookings")}</p>
          )}
        </Card>
      )}
    </CursorPages>
  );
}
