import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { artists } from "@/artists/artists";
import { eventDays } from "@/artists/event-days";
import { paymentsDueQuery } from "@/artists/payments-due";
import { programmingItems, timeSlotsOf } from "@/artists/programming-items";
import { stages } from "@/artists/stages";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import type { Loadable } from "@/kit/status/LoadState";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { accessibilityProvisions } from "@/site/accessibility-provisions";
import { sponsors } from "@/site/sponsors";
import { traders } from "@/site/traders";
import { useCollection } from "../useCollection";
import { budgetLinePlaces, budgetQuery } from "./budget";
import {
  autoBudgetLines,
  liveBudgetLines,
  manualBudgetLines,
  placedBudgetLines,
  unplannedBudgetLines,
  type BudgetLine,
} from "./budget-lines";
import { budgetPlanTotalsByCurrency } from "./budget-plan";
import { budgetTotals, linesFromSections, sectionsFromLines } from "./budget-totals";
import { convertBy } from "./currency";
import { useLiveRevenue } from "./useLiveRevenue";

/** The event's one budget, as the lines and the plan show it. */
export function useBudget() {
  const { t } = useTranslation("eventBudget");
  const format = useFormat();
  const event = useOpenEvent();
  const eventCurrency = event.currency?.currency ?? "GBP";

  const plan = useQuery(budgetQuery(event.id));
  const due = useQuery(paymentsDueQuery(event.id));
  const live = useLiveRevenue(event.id);
  const lists = {
    artists: useCollection(artists),
    sponsors: useCollection(sponsors),
    provisions: useCollection(accessibilityProvisions),
    traders: useCollection(traders),
    programme: useCollection(programmingItems),
    stages: useCollection(stages),
    days: useCollection(eventDays),
    places: useCollection(budgetLinePlaces),
  };
  const read: Loadable<unknown>[] = [plan, due, ...Object.values(lists)];
  const missing = read.filter(({ data }) => !data);

  const sections = (plan.data?.sections ?? []).map((section) => ({ ...section, label: section.label || section.key }));
  const inSection = (line: BudgetLine) =>
    sections.some(({ key }) => key === line.category) ? line : { ...line, category: "" };
  const convert = convertBy(plan.data?.exchangeRates ?? {});
  const known = [
    ...manualBudgetLines(sections, eventCurrency),
    ...autoBudgetLines(
      {
        artists: lists.artists.rows,
        due: due.data?.items ?? [],
        sponsors: lists.sponsors.rows,
        provisions: lists.provisions.rows,
        traders: lists.traders.rows,
        slots: timeSlotsOf(lists.programme.rows),
      },
      eventCurrency,
    ),
    ...liveBudgetLines(live.ticketRevenueByCurrency, live.addOnRevenueByCurrency, {
      tickets: t("ticketSales"),
      addOns: t("addOnSales"),
    }),
  ];
  const unplanned = unplannedBudgetLines(sections, known, convert, ({ label }) => t("unplanned", { section: label }));
  const lines = placedBudgetLines([...known, ...unplanned].map(inSection), lists.places.rows);

  const summed = sectionsFromLines(sections, lines);
  const byCurrency = budgetPlanTotalsByCurrency(summed);
  const currencies = [...new Set([eventCurrency, ...byCurrency.byCurrency.map(({ currency }) => currency)])];
  const [displayCurrency = eventCurrency, setDisplayCurrency] = useAddressTab(
    currencies.map((value) => ({ value })),
    undefined,
    "currency",
  );
  const toDisplay = (cents: number | null, currency: string) => convert(cents ?? 0, currency, displayCurrency) ?? 0;

  return {
    /** What the budget can't be shown without, while it isn't there: for `LoadState`. */
    unread: missing.find(({ isError }) => isError) ?? missing[0],
    sections,
    lines,
    live,
    stages: lists.stages.rows,
    days: lists.days.rows.map(({ date }) => date).toSorted(),
    places: lists.places,
    totals: budgetTotals(linesFromSections(summed), toDisplay),
    byCurrency,
    eventCurrency,
    displayCurrency,
    setDisplayCurrency,
    currencies,
    toDisplay,
    /** Left out of all sums, for want of an exchange rate. */
    unconverted: currencies.filter((currency) => convert(0, currency, displayCurrency) === null),
    money: (cents: number) => format.money(cents, displayCurrency),
  };
}
export type Budget = ReturnType<typeof useBudget>;
