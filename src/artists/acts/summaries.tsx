// What the top of each module's tab says of how far it is.
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { CircularProgress } from "@/kit/status/CircularProgress";
import type { ModuleItem } from "@/workspace/module-items";
import type { EmModule } from "@/workspace/modules";
import type { EmTask } from "@/workspace/tasks";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import type { ManagedDocument } from "../documents";
import { paymentsDueQuery } from "../payments-due";
import { feeParts, readiness, taskCounts, travelFacts } from "./module-facts";
import { TaskCounts } from "./TaskCounts";

interface ArtistModuleSummaryProps {
  artist: ArtistBooking;
  module: EmModule;
  /** The module's. */
  tasks: readonly EmTask[];
  /** The module's. */
  items: readonly ModuleItem[];
  /** All of the artist's. */
  documents: readonly ManagedDocument[];
}

/**
 * Picks the card for the module's tab. The task counts are made here once and handed on as a
 * finished element, so the cards only place them and needn't know the tasks.
 */
export function ArtistModuleSummary({ artist, module, tasks, items, documents }: ArtistModuleSummaryProps) {
  const { t } = useTranslation("eventManagement");
  const counts = <TaskCounts {...taskCounts(tasks)} />;
  const label = t(`modules.${module}`);
  // There is no default case: a module without a case of its own would get no card.
  switch (module) {
    case "finance":
      return <FinanceSummaryCard artist={artist} counts={counts} />;
    case "technical":
    case "hospitality":
    case "catering":
      return <ModuleReadinessCard label={label} items={items} documents={documents} counts={counts} />;
    case "travelAndAccommodation":
      return <TravelSummaryCard artist={artist} counts={counts} />;
    case "other":
      return (
        <Card title={label} subtitle={t("artists.documentCount", { count: documents.length })} rightAction={counts} />
      );
  }
}

/**
 * The class names are written out whole because Tailwind only generates those it finds complete in
 * the source. The bar and the dots of the legend share them, so the two stay matched.
 */
const PART_COLORS = { deposit: "tw:bg-positive", balance: "tw:bg-chart-5" };

/**
 * Shows the fee as a bar split into deposit and balance, with a legend of amounts, due dates and
 * states below. The bar and the legend both read the same `feeParts`, so they can't disagree. A
 * fee of 0 shows a sentence instead, whatever the parts hold.
 */
function FinanceSummaryCard({ artist, counts }: { artist: ArtistBooking; counts: ReactNode }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.finance" });
  const format = useFormat();
  const { eventId, permissions, isLive } = useWorkspace();
  // The payments are only asked for while `isLive` holds and the role may view finance. Until
  // there is an answer this is undefined, and `feeParts` then calls no part paid, while a part
  // whose date has passed shows as overdue.
  const payments = useQuery({ ...paymentsDueQuery(eventId), enabled: isLive && permissions.canViewFinance }).data;
  const { performanceFeeAmount: fee, performanceFeeCurrency: currency } = artist;
  // The act's amounts are decimals but the formatter is given minor units, so 700 pounds goes in
  // as 70000. The currency is needed for both steps, as not every currency has two decimals.
  const money = (amount: number) => format.money(decimalToMinor(amount, currency), currency);
  // An undivided fee has shares of 0, so its bar stays an empty track while the legend still lists
  // both amounts. A deposit of 500 and a balance of 1500 fill 25% and 75% of it.
  const parts = feeParts(artist, payments?.items);
  return (
    <Card title={t("title")} subtitle={t("total", { fee: money(fee) })} rightAction={counts}>
      {fee > 0 ? (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <div className="tw:flex tw:h-2.5 tw:overflow-hidden tw:rounded-full tw:bg-sunken">
            {parts.map(({ what, percent, amount }) => (
              <span
                key={what}
                title={`${t(what)} ${money(amount)}`}
                className={PART_COLORS[what]}
                style={{ width: `${percent}%` }}
              />
            ))}
          </div>
          <dl className="tw:grid tw:gap-3 tw:sm:grid-cols-2">
            {parts.map(({ what, amount, dueDate, isOverdue, isPaid }) => (
              <div key={what}>
                <dt className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
                  <span aria-hidden className={cn("tw:size-2.5 tw:rounded-full", PART_COLORS[what])} />
                  {t(what)}
                  {isOverdue && <Badge size="small" variant="danger" text={t("overdue")} />}
                  {isPaid && <Badge size="small" variant="success" text={t("paid")} />}
                </dt>
                <dd className="tw:font-medium tw:tabular-nums">
                  {money(amount)}
                  {dueDate && (
                    <span className="tw:font-normal tw:text-ink-soft">
                      {" · "}
                      {t("due", { date: format.venueDay(dueDate, { fallback: dueDate }) })}
                    </span>
                  )}
                </dd>
              </div>
            ))}
          </dl>
        </div>
      ) : (
        <p className="tw:text-ink-soft">{t("noFee")}</p>
      )}
    </Card>
  );
}

interface ModuleReadinessCardProps extends Pick<ArtistModuleSummaryProps, "items" | "documents"> {
  label: string;
  counts: ReactNode;
}

/**
 * Shared by the technical, hospitality and catering modules, which differ here only in label and
 * items. Without items there is no ring, the subtitle says so, and the badge stays silver although
 * 0 of 0 are done.
 */
function ModuleReadinessCard({ label, items, documents, counts }: ModuleReadinessCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.readiness" });
  // The items are the module's but the documents are all of the artist's, so `sourceCount` is how
  // many of those documents at least one of this module's items came from.
  const { total, done, percent, sourceCount } = readiness(
    items,
    documents.map(({ id }) => id),
  );
  // One item done of two gives 50 and "chart-5"; one of three gives 33 and "chart-2".
  const color = percent === 100 ? "positive" : percent >= 50 ? "chart-5" : "chart-2";
  return (
    <Card
      title={t("title", { module: label })}
      subtitle={total ? t("satisfied", { done, total }) : t("noItems")}
      rightAction={
        total > 0 && (
          <CircularProgress
            value={percent}
            size={48}
            strokeWidth={4}
            color={`var(--tw-color-${color})`}
            ariaLabel={t("title", { module: label })}
          />
        )
      }
      contentClassName="tw:flex tw:flex-wrap tw:items-center tw:gap-2"
    >
      <Badge
        variant={total > 0 && done === total ? "success" : "silver"}
        iconName="check"
        text={t("done", { done, total })}
      />
      {sourceCount > 0 && <Badge variant="orin" text={t("sources", { count: sourceCount })} />}
      {counts}
    </Card>
  );
}

/**
 * Sums up the journey in badges. Flight and ground show the text somebody wrote or say there is
 * none, since `travelFacts` turns null and blank texts into an empty string.
 */
function TravelSummaryCard({ artist, counts }: { artist: ArtistBooking; counts: ReactNode }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.travel" });
  const format = useFormat();
  // `custom` is filled whenever somebody wrote a stay, even if the act is booked elsewhere, so it
  // may only be shown when `stay` is "custom". The other values of `stay` double as translation
  // keys.
  const { flight, ground, stay, custom } = travelFacts(artist);
  // A missing date reads as still to be confirmed, and the raw date is handed over as the
  // formatter's fallback.
  const day = (date: string | null) => (date ? format.venueDay(date, { fallback: date }) : t("tbc"));
  return (
    <Card
      title={t("title")}
      subtitle={`${t("party", { count: artist.travelPartySize ?? 0 })} · ${day(artist.checkInDate)} → ${day(artist.checkOutDate)}`}
      contentClassName="tw:flex tw:flex-wrap tw:items-center tw:gap-2"
    >
      <Badge variant={flight ? "success" : "silver"} text={flight ? t("flight", { what: flight }) : t("noFlight")} />
      <Badge variant={ground ? "success" : "silver"} text={ground ? t("ground", { what: ground }) : t("noGround")} />
      <Badge variant={stay === "pending" ? "pending" : "success"} text={stay === "custom" ? custom : t(stay)} />
      <span className="tw:ml-auto">{counts}</span>
    </Card>
  );
}
