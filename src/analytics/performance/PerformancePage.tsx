/*
 * Shows an event's sales figures as a summary and a row of tabs, with one card open at a time. The
 * address holds the state: the path names the tab and the query the currency, and both are checked
 * against what the event offers before use. The card gets the event with the chosen currency added
 * and reports back whether it has rows, which fades the labels of empty tabs. The error boundary
 * is keyed by event and tab, so a card that failed doesn't block the next one.
 */
import { useIsFetching } from "@tanstack/react-query";
import { useState, type ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useNavigate, useParams, useSearchParams } from "react-router";
import { keyOfPath, refreshEvent } from "@/kernel/cache/refresh";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { getRouteConfig } from "@/kernel/frame/white-label";
import { shouldHideGrossRevenue } from "@/kernel/roles/event-permissions";
import { useAppSelector } from "@/kernel/store/store";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { performancePath, sectionQuery } from "../performance-service";
import { useSalesReportEmails } from "../reports/emails/useSalesReportEmails";
import { ownCurrencyOf, type CardProps } from "./cards/card";
import { MyCommissionCard } from "./cards/MyCommissionCard";
import { PreRegistrationCard, RsvpCard, TicketsInCartsCard, WaitingListCard } from "./cards/people-cards";
import * as sales from "./cards/sales-cards";
import { AlternativeViewSalesCard, SalesByPromoterTab } from "./cards/source-cards";
import { TicketSalesTab } from "./cards/TicketSalesTab";
import { FoldingTabs } from "./FoldingTabs";
import { LazyPerformanceCard } from "./LazyPerformanceCard";
import { performanceTabs, TAB_TITLES, type TabPath } from "./performance-tabs";
import { PerformanceSummary } from "./PerformanceSummary";
import { PerformanceReportContainer } from "./print/PerformanceReportContainer";

/**
 * Typed by `TabPath`, so a tab without a card does not compile.
 */
const CARDS: Record<TabPath, ComponentType<CardProps>> = {
  "ticket-sales": TicketSalesTab,
  "sales-by-ticket-type": sales.TicketTypeSalesCard,
  "add-ons": sales.AddOnsCard,
  "tickets-in-carts": TicketsInCartsCard,
  "waiting-list": WaitingListCard,
  "ticket-resale": sales.TicketResaleCard,
  "sales-by-promoter": SalesByPromoterTab,
  "pre-registration": PreRegistrationCard,
  "sales-by-promo-code": sales.SalesByPromoCodeCard,
  "payment-plans": sales.PaymentPlansCard,
  "box-office-sales": sales.BoxOfficeCard,
  "additional-charges": sales.AdditionalChargesCard,
  "sales-by-password": sales.SalesByPasswordCard,
  rsvp: RsvpCard,
  "alternative-views": AlternativeViewSalesCard,
  "my-commission": MyCommissionCard,
};

export function PerformancePage() {
  const { t } = useTranslation("events");
  const opened = useOpenEvent();
  const user = useAppSelector(({ auth }) => auth.user);
  const navigate = useNavigate();
  const { search } = useLocation();
  const [query, setQuery] = useSearchParams();
  const { tab: asked = "ticket-sales" } = useParams();
  const reportEmails = useSalesReportEmails(opened.id);

  // The event's own currency comes first, and the set drops it if it is listed again among the
  // additional ones. The label for all currencies relies on that first place.
  const currencies = [...new Set([ownCurrencyOf(opened), ...Object.keys(opened.additionalCurrencies ?? {})])];
  // A currency in the address counts only if the event has it. Otherwise the choice is null, which
  // stands for all orders: with EUR and USD on offer, "?currency=GBP" gives null.
  const event = { ...opened, selectedCurrency: currencies.find((code) => code === query.get("currency")) ?? null };
  const hideGross = shouldHideGrossRevenue(user, event.self?.role);
  const tabs = performanceTabs(event, getRouteConfig("/event/:id/performance").appearance);
  // Undefined for a tab that is misspelled or not offered for this event, and then there is no
  // card either.
  const tab = tabs.find((path) => path === asked);
  const card = tab && CARDS[tab];
  // Keeps the query, so the chosen currency survives a change of tab.
  const addressOf = (path: string) => `/event/${event.id}/performance/${path}${search}`;

  // What the cards have reported, by event, currency and tab. A missing entry means not yet known
  // and is treated as having rows, so a tab fades only after its card has reported false.
  const [hasRows, setHasRows] = useState<Record<string, boolean | undefined>>({});
  // The currency belongs in the key because a tab may have rows in one currency and none in
  // another. For event 12 the key reads "12 EUR ticket-sales", or "12 null ticket-sales" for all
  // orders.
  const scope = `${event.id} ${event.selectedCurrency}`;
  const report = (isAvailable: boolean) => {
    // Stores a report only when it changes something. Each store makes a new object and redraws
    // the page, so a card that repeats its report while drawing anew would otherwise keep the page
    // busy.
    if ((hasRows[`${scope} ${tab}`] ?? true) !== isAvailable)
      setHasRows({ ...hasRows, [`${scope} ${tab}`]: isAvailable });
  };

  // Stays below all the hooks, since React needs them to run in the same order on each render.
  // Replacing the entry keeps the back button from returning to the address that didn't work.
  if (!card) return <Navigate replace to={addressOf("ticket-sales")} />;
  return (
    <DashboardSectionShell
      title={t("performance.title")}
      badge={
        currencies.length > 1 && (
          <SegmentedSwitch
            ariaLabel={t("common:currency")}
            size="small"
            isAutoWidth
            value={event.selectedCurrency ?? ""}
            onChange={(currency) => setQuery(currency ? { currency } : {}, { replace: true })}
            options={[
              { value: "", label: t("performance.allCurrencies", { currency: currencies[0] }) },
              ...currencies.map((value) => ({ value, label: value })),
            ]}
          />
        )
      }
      secondaryActions={[
        {
          label: t("common:refresh"),
          startIcon: <RefreshIcon eventId={event.id} />,
          onClick: () => void refreshEvent(event.id),
        },
        reportEmails.action,
      ]}
      actions={
        <>
          {reportEmails.status}
          {reportEmails.dialog}
          {event.self?.role !== "promoter" && <PerformanceReportContainer event={event} hideGross={hideGross} />}
        </>
      }
    >
      <PerformanceSummary event={event} hideGross={hideGross} />
      <FoldingTabs
        aria-label={t("performance.title")}
        selectedValue={tab}
        onChange={(path) => void navigate(addressOf(path), { preventScrollReset: true })}
        tabs={tabs.map((path) => ({
          value: path,
          label: t(`performance.tabs.${TAB_TITLES[path]}`),
          className: path !== tab && hasRows[`${scope} ${path}`] === false ? "tw:text-ink-faint" : undefined,
        }))}
      />
      <div role="tabpanel" aria-label={t(`performance.tabs.${TAB_TITLES[tab]}`)}>
        <ErrorBoundary key={`${event.id} ${tab}`}>
          <LazyPerformanceCard card={card} event={event} hideGross={hideGross} onTabAvailabilityChange={report} />
        </ErrorBoundary>
      </div>
    </DashboardSectionShell>
  );
}

/**
 * A component of its own, so that the start and end of a fetch redraw the icon and not the whole
 * page.
 */
function RefreshIcon({ eventId }: { eventId: string }) {
  // Counts the running fetches whose key begins with this path's key, whatever their section or
  // currency.
  const isFetching = useIsFetching({ queryKey: keyOfPath(performancePath(eventId)) }) > 0;
  return <Icon name="refresh" className={isFetching ? "tw:motion-safe:animate-spin" : undefined} />;
}

/**
 * Passes no currency, so it warms the sales for all orders; a chosen currency has different
 * params. `prefetchQuery` doesn't reject when the fetch fails, so callers needn't catch.
 */
export const prefetchSales = (eventId: string) => queryClient.prefetchQuery(sectionQuery(eventId, "sales"));
