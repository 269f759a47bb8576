/*
 * Reads up to four sections of one event's performance and draws their totals as a row of figures.
 * The hook starts the queries and the component adds up whatever has arrived, so figures fill in
 * independently. Undefined runs through the sums as "not read" and ends as a dash, while a null
 * sum takes the revenue or gross figure off the list. Promoters get a shorter list, built from the
 * sales section alone.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { sectionQuery, type PerformanceSection } from "../performance-service";
import { totalOfSales } from "./breakdowns";
import { activeCurrencyOf, POLL_INTERVAL, useTypesOnSale } from "./cards/card";
import { amountOf, countOf, plus, writeAmount } from "./figures";

function usePerformanceSummary({ id, selectedCurrency: currency, self }: Event) {
  const isPromoter = self?.role === "promoter";
  // A disabled query neither fetches nor polls, so its data stays undefined unless the cache
  // already holds some. Leaving out `only` asks for the section without a currency, as the carts
  // and the overall sales do.
  const polled = <Name extends PerformanceSection>(name: Name, enabled: boolean, only?: string | null) => ({
    ...sectionQuery(id, name, { currency: only }),
    enabled,
    refetchInterval: POLL_INTERVAL,
  });
  return {
    isPromoter,
    sales: useQuery(polled("sales", true, currency)),
    addOns: useQuery(polled("add_on_breakdown", !isPromoter, currency)),
    carts: useQuery(polled("carts", !isPromoter)),
    totalSales: useQuery(polled("sales", !isPromoter && !!currency)),
  };
}

/** The event's leading figures. One that couldn't be read is a dash, never a zero. */
export function PerformanceSummary({ event, hideGross }: { event: Event; hideGross: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "performance.summary" });
  const format = useFormat();
  const { isPromoter, sales, addOns, carts, totalSales } = usePerformanceSummary(event);
  const tickets = sales.data && totalOfSales(sales.data);
  // A promoter's add-on query is disabled, so an empty list stands in for it. With undefined here,
  // revenue and gross would remain dashes for promoters.
  const extras = isPromoter ? [] : addOns.data;
  const money = (amount: number | null | undefined) =>
    amount === undefined ? format.number(null) : writeAmount(format, amount, activeCurrencyOf(event));
  const addOnRevenue = extras && amountOf(extras, ({ netRevenue }) => netRevenue);
  // Unknown add-on revenue counts as 0 here, so the ticket income still shows. The gross below
  // passes such a null on to `plus` instead.
  const revenue = tickets && extras && plus(tickets.income, addOnRevenue ?? 0);
  const gross =
    tickets &&
    extras &&
    plus(
      tickets.grossIncome,
      amountOf(extras, ({ grossRevenue }) => grossRevenue),
    );
  // Tickets sold in all currencies together, wanted only while one currency is chosen.
  const inAll = event.selectedCurrency && totalSales.data && totalOfSales(totalSales.data).quantity;
  const types = useTypesOnSale(tickets && !isPromoter ? event.id : null) ?? [];
  // One type without a limit makes the whole capacity unknowable, which 0 stands for. Types still
  // loading are an empty list and come to 0 as well.
  const capacity = types.every(({ maxInventory }) => maxInventory != null)
    ? countOf(types, ({ maxInventory }) => maxInventory ?? 0)
    : 0;

  // With a currency chosen, the note compares with the sales in all currencies; otherwise, or
  // while that total is missing or 0, with the capacity. 30 sold of 120 gives 100 * 30 / 120 = 25
  // percent. A capacity of 0 makes the division meaningless, but then the result is false and no
  // note is drawn.
  function noteOnTickets(sold: number) {
    if (inAll) return t("ofAll", { total: format.number(inAll) });
    const percent = format.percent((100 * sold) / capacity, { maximumFractionDigits: 0 });
    return capacity > 0 && t("ofCapacity", { percent, capacity: format.number(capacity) });
  }

  // Entries that don't apply are false and get filtered out. The order matters, as the first
  // figure is drawn larger and in the accent colour, and the labels must differ because they serve
  // as React keys.
  const figures = [
    {
      label: isPromoter ? t("yourTickets") : t("tickets"),
      value: format.number(tickets?.quantity),
      note: tickets && noteOnTickets(tickets.quantity),
    },
    revenue !== null && {
      label: t("revenue"),
      value: money(revenue),
      note: revenue && addOnRevenue && t("withAddOns", { amount: money(addOnRevenue) }),
    },
    !hideGross && gross !== null && { label: t("gross"), value: money(gross), note: t("withFees") },
    !isPromoter && { label: t("addOns"), value: format.number(extras && countOf(extras, ({ numSales }) => numSales)) },
    !isPromoter && { label: t("carts"), value: format.number(carts.data?.length) },
  ].filter((figure) => figure !== false);

  return (
    <>
      <SurfaceCard as="section" aria-label={t("title")} aria-busy={sales.isPending}>
        <dl className="tw:grid tw:grid-cols-2 tw:gap-x-6 tw:gap-y-3 tw:md:grid-cols-3 tw:xl:grid-cols-5">
          {figures.map(({ label, value, note }, place) => (
            <div
              key={label}
              className={cn(
                "tw:flex tw:min-w-0 tw:flex-col tw:md:min-h-18",
                !place && "tw:max-md:col-span-2 tw:max-md:min-h-17",
              )}
            >
              <dt className="tw:text-sm tw:text-ink-soft">{label}</dt>
              <dd
                className={cn(
                  "tw:-order-1 tw:font-semibold tw:tracking-tight tw:tabular-nums",
                  place ? "tw:text-xl tw:md:text-2xl" : "tw:text-2xl tw:text-accent",
                )}
              >
                {value}
              </dd>
              {!!note && <dd className="tw:text-xs tw:text-ink-faint">{note}</dd>}
            </div>
          ))}
        </dl>
      </SurfaceCard>
      {[sales, addOns, carts].some(({ isError }) => isError) && (
        <Callout role="alert" iconName="warning">
          {t("failed")}
        </Callout>
      )}
    </>
  );
}
