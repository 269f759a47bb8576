/*
 * Joins the stored plan, the payments due, the live sales and the event's lists into one budget.
 * Payments are first added to the sections as actual amounts; then lines are gathered in steps,
 * each of which needs the lines before it: planned ones, those from other records, those for
 * unplanned estimates, and sales beyond the plan. The finished lines are placed, grouped into
 * sections and summed, with the totals in the currency chosen in the address.
 */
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
import { budgetLinePlaces, budgetQuery, type BudgetPlanSection } from "./budget";
import {
  ARTISTS,
  autoBudgetLines,
  liveBudgetLines,
  manualBudgetLines,
  paidByContract,
  placedBudgetLines,
  salesBeyondPlan,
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
  // The live revenue isn't in this list, so the budget still shows while sales are loading or
  // can't be read.
  const read: Loadable<unknown>[] = [plan, due, ...Object.values(lists)];
  // Goes by the data and not by the status: a list whose latest read failed still counts as there
  // if it holds earlier rows.
  const missing = read.filter(({ data }) => !data);

  const { toActs, toOthers } = paidByContract(due.data?.items ?? []);
  // Copies each section and its list of actual amounts, so the plan in the query cache isn't
  // altered when payments to acts are added.
  const sections: BudgetPlanSection[] = (plan.data?.sections ?? []).map((section) => ({
    ...section,
    label: section.label || section.key,
    actualItems: section.key === ARTISTS ? [...section.actualItems, ...toActs] : section.actualItems,
  }));
  // A category that no section has becomes "", which is the key of the `unassigned` section below,
  // so the line is still counted there.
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
      convert,
    ),
  ];
  const expected = [
    ...known,
    ...unplannedBudgetLines(sections, known, convert, ({ label }) => t("unplanned", { section: label })),
  ];
  const sales = liveBudgetLines(live.ticketRevenueByCurrency, live.addOnRevenueByCurrency, {
    tickets: t("ticketSales"),
    ticketRemark: t("withoutBoxOffice"),
    addOns: t("addOnSales"),
  });
  // Sales are compared with `expected`, so that list must be complete first. `inSection` runs over
  // all lines, including those from sales.
  const lines = placedBudgetLines(
    [...expected, ...salesBeyondPlan(sales, expected, convert)].map(inSection),
    lists.places.rows,
  );

  // What follows from other records counts, even where the budget has no section for it.
  const unassigned: BudgetPlanSection = {
    id: "",
    key: "",
    label: t("unassigned"),
    type: "expense",
    estimate: null,
    planItems: [],
    actualItems: [...(sections.some(({ key }) => key === ARTISTS) ? [] : toActs), ...toOthers],
    revision: 0,
  };
  const hasUnassigned = lines.some(({ category }) => !category) || unassigned.actualItems.length > 0;
  // The extra section comes last, and only if a line or a payment has no section of its own.
  const planned = [...sections, ...(hasUnassigned ? [unassigned] : [])];

  const byCurrency = budgetPlanTotalsByCurrency(sectionsFromLines(planned, lines));
  // A fee is compared with what was paid of it, and whatever else was recorded with the rest of its section. Income is
  // compared with all that its section expects: what has come in alone would always be on target.
  const isPaidCost = ({ type, actualCents }: BudgetLine) => type === "expense" && !!actualCents;
  // The same test splits the lines here and below, so each line is in exactly one half and is
  // counted once. A cost with nothing paid yet, null or 0, goes with the others.
  const paidLines = lines.filter(isPaidCost);
  const others = sectionsFromLines(
    planned,
    lines.filter((line) => !isPaidCost(line)),
  );
  // The event's own currency comes first, and the set keeps it from being listed twice.
  const currencies = [...new Set([eventCurrency, ...byCurrency.byCurrency.map(({ currency }) => currency)])];
  const [displayCurrency = eventCurrency, setDisplayCurrency] = useAddressTab(
    currencies.map((value) => ({ value })),
    undefined,
    "currency",
  );
  // A missing amount and a missing rate both give 0, so an amount without a rate is left out of a
  // sum and not added one to one. With rates of 1 for EUR and 0.8 for GBP, 1000 in EUR shows as
  // 800 in GBP.
  const toDisplay = (cents: number | null, currency: string) => convert(cents ?? 0, currency, displayCurrency) ?? 0;

  return {
    /** What the budget can't be shown without, while it isn't there: for `LoadState`. */
    unread: missing.find(({ isError }) => isError) ?? missing[0],
    sections,
    /** The sections, with one for what has none. */
    plan: planned,
    lines,
    live,
    stages: lists.stages.rows,
    days: lists.days.rows.map(({ date }) => date).toSorted(),
    places: lists.places,
    totals: budgetTotals([...paidLines, ...linesFromSections(others)], toDisplay),
    byCurrency,
    eventCurrency,
    displayCurrency,
    setDisplayCurrency,
    currencies,
    toDisplay,
    /** Left out of all sums, for want of an exchange rate. */
    unconverted: currencies.filter((currency) => convert(0, currency, displayCurrency) === null),
    // Expects minor units that are already in the display currency; others must go through
    // `toDisplay` first.
    money: (cents: number) => format.money(cents, displayCurrency),
  };
}
export type Budget = ReturnType<typeof useBudget>;
