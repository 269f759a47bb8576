/*
 * Puts together the event's budget page: the totals at the top, the plan and the list of lines as
 * tabs below, and the forms for adding to them. A single useBudget result feeds the figures, both
 * tabs and the downloads, so a change of display currency reaches them together. The tab is read
 * from the address, and the download button follows it. Figures that depend on sales are worded
 * with care until the live sales have been read.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate, useSearchParams } from "react-router";
import { MoneyCommittedCard } from "@/artists/MoneyCommittedCard";
import { downloadCsv } from "@/kernel/downloads/csv";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { budgetWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useRunsVenue } from "@/venue-operations/useRunsVenue";
import { sectionAddress } from "../sections";
import { useWorkspace } from "../useWorkspace";
import type { BudgetPlanSection } from "./budget";
import { budgetLineSourceLabels } from "./budget-lines";
import { budgetPlanCsvRows, sectionsWithLines } from "./budget-plan";
import { actualSummaryLabel } from "./budget-totals";
import { BudgetLines } from "./BudgetLines";
import { BudgetPlan } from "./BudgetPlan";
import { NewBudgetPlanItemForm, NewBudgetSectionForm } from "./forms";
import { LiveRevenueBadge } from "./LiveRevenueBadge";
import { useBudget } from "./useBudget";

/** The event's budget: its figures, and under them the same lines in two views. */
export function BudgetPanel() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budget" });
  const { t: say } = useTranslation("eventBudget");
  const navigate = useNavigate();
  const { eventId, eventName, brandId, canManage, participant } = useWorkspace();
  const { inSentence } = useFormat();
  // Decides on the link to the older sheet alone; whether lines can be added here hangs on
  // canManage.
  const hasSheet = useMay("event.manage");
  const runsVenue = useRunsVenue(brandId);
  const budget = useBudget();
  const [isAddingSection, setAddingSection] = useState(false);
  // Holds three states: undefined keeps the form closed, "any" opens it without a section, and a
  // section opens it for that one.
  const [addingTo, setAddingTo] = useState<BudgetPlanSection | "any">();
  const { sections, lines, stages, totals, live, money, unconverted, displayCurrency } = budget;
  const isReady = !budget.unread;
  // Anything but "lines" counts as the plan, a missing parameter included. The name has to match
  // the parameter given to the tabs, or the download would be of the wrong view.
  const isPlan = useSearchParams()[0].get("view") !== "lines";
  const currencies = budget.currencies.map((value) => ({ value, label: value }));
  // Waits for the budget, because the elements it points to are drawn inside the load state.
  useWalkthrough(budgetWalkthrough, { enabled: isReady });
  // Being undefined does two jobs for those who may not manage the event: it removes the button
  // above, and it gives the list of lines its read-only wording.
  const addLine = canManage ? () => setAddingTo("any") : undefined;

  function downloadLines() {
    // Takes every line, whatever the list is filtered to. Amounts stay in the line's own currency,
    // with that currency in a column beside them, and a missing amount is left blank so that it
    // isn't read as zero. The keys double as translation keys for the headings.
    const rows = lines.map((line) => ({
      line: line.label,
      section: sections.find(({ key }) => key === line.category)?.label ?? "",
      type: t(line.type === "expense" ? "typeFilter.expenses" : "typeFilter.revenue"),
      source: budgetLineSourceLabels(line, inSentence(participant.singular), say).csvLabel,
      amount: line.amountCents === null ? "" : Number(minorToDecimal(line.amountCents, line.currency)),
      currency: line.currency,
      stage: stages.find(({ id }) => id === line.stageId)?.name ?? "",
      day: line.eventDate ?? "",
      note: line.item?.note ?? line.remark ?? "",
    }));
    downloadCsv([headingsOf(rows), ...rows], `${eventName} – ${say("files.lines")}.csv`, { isLocalised: true });
  }
  // Builds its rows from the plan's sections merged with the budget's lines, so that file has
  // columns of its own.
  function downloadPlan() {
    const rows = budgetPlanCsvRows({ sections: sectionsWithLines(budget.plan, lines) }, say);
    downloadCsv([headingsOf(rows), ...rows], `${eventName} – ${say("files.plan")}.csv`, { isLocalised: true });
  }
  // Takes the columns from the first row; without rows the headings are an empty object. The
  // downloads above can use this constant although it is declared after them, because they run on
  // a click, when the render has long set it.
  const headingsOf = ([first = {}]: readonly object[]) =>
    Object.fromEntries(Object.keys(first).map((column) => [column, say(`columns.${column}`)]));

  // The actual figures are summed up once at least one line on that side has an actual that is
  // tracked; until then the given text stands in.
  const summaryOf = (side: "expense" | "revenue", otherwise: string) =>
    totals[side].actualTrackedCount
      ? actualSummaryLabel({ ...totals[side], isExpense: side === "expense" }, money, say)
      : otherwise;
  // Compares estimates, in minor units of the display currency.
  const net = totals.revenue.totalCents - totals.expense.totalCents;
  // Where no costs are planned, sales alone are no surplus.
  const surplus = net > 0 && totals.expense.totalCents > 0 && "revenueSurplus";
  // Income of 50000 against costs of 30000 is a surplus, and the reverse a deficit. Income of
  // 50000 with no costs gives false, and so does a net of exactly zero; the footer then has no
  // such note.
  const outcome = net < 0 ? "projectedDeficit" : surplus;
  // Much may be spent without a plan, which the estimated net knows nothing of.
  const actualNet =
    totals.expense.actualTrackedCount > 0 &&
    labelled(say("csv.actual"), money(totals.revenue.actualCents - totals.expense.actualCents));
  // Before they have been read, and for roles that aren't shown them, the sum says nothing about the event.
  const hasSales = !!live.lastFetchedAt && !live.isKeptBack;
  // Without sales the notes passed in are dropped altogether and one text takes their place. With
  // sales, those that are false or empty are left out before the rest are joined.
  const belowSales = (...notes: (string | false | undefined)[]) =>
    hasSales
      ? [...notes, live.hasDoorSales && say("withoutBoxOffice")].filter(Boolean).join(" · ")
      : say("withoutLive");

  // When nothing is unread, the load state is given a settled result made up on the spot, so that
  // it draws its content. The net is highlighted as negative only once sales are known, since
  // before that it would be missing income. The two forms sit outside the load state, so a renewed
  // load doesn't unmount a form that is being filled in.
  return (
    <DashboardSectionShell
      title={t("title")}
      secondaryActions={[
        isReady && {
          label: t("actions.downloadCsv"),
          startIcon: "download",
          onClick: isPlan ? downloadPlan : downloadLines,
        },
        runsVenue && {
          label: say("settlements"),
          to: `/brand/${brandId}/event-operations/settlements?event=${eventId}`,
        },
        hasSheet && { label: say("olderSheet"), to: `/event/${eventId}/budget` },
      ]}
      actions={
        addLine && (
          <Button disabled={!isReady} startIcon={<Icon name="plus" />} onClick={addLine}>
            {t("actions.addLineItem")}
          </Button>
        )
      }
    >
      <LoadState
        of={budget.unread ?? { data: budget, isError: false, error: null, isFetching: false, refetch: () => {} }}
      >
        {() => (
          <>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:empty:hidden">
              <LiveRevenueBadge {...live} />
              {budget.currencies.length > 1 && (
                <Select
                  size="sm"
                  className="tw:ml-auto tw:w-28"
                  ariaLabel={t("actions.displayCurrency")}
                  options={currencies}
                  value={currencies.find(({ value }) => value === displayCurrency)}
                  onChange={(option) => option && budget.setDisplayCurrency(option.value)}
                />
              )}
            </div>
            <div data-walkthrough={budgetWalkthrough.anchors.totals}>
              <StatStrip
                ariaLabel={t("title")}
                items={[
                  {
                    key: "expenses",
                    label: t("metrics.estimatedExpenses"),
                    value: money(totals.expense.totalCents),
                    footer: summaryOf("expense", t("metrics.projectedSpend")),
                  },
                  {
                    key: "revenue",
                    label: t("metrics.estimatedRevenue"),
                    value: money(totals.revenue.totalCents),
                    footer: belowSales(summaryOf("revenue", t("metrics.confirmedAndDerived"))),
                  },
                  {
                    key: "net",
                    label: t("metrics.net"),
                    value: money(net),
                    highlight: hasSales && net < 0,
                    footer: belowSales(outcome && t(`metrics.${outcome}`), actualNet),
                  },
                ]}
              />
            </div>
            {unconverted.length > 0 && (
              <Callout iconName="warning">{say("unconverted", { currencies: unconverted.join(comma()) })}</Callout>
            )}
            <PageTabs
              label={t("title")}
              parameter="view"
              walkthroughId={budgetWalkthrough.anchors.views}
              tabs={[
                {
                  value: "plan",
                  label: say("views.plan"),
                  content: (
                    <>
                      <BudgetPlan budget={budget} onAddLine={setAddingTo} onAddSection={() => setAddingSection(true)} />
                      <MoneyCommittedCard
                        eventId={eventId}
                        onOpenContracts={() => void navigate(sectionAddress(eventId, "contracts"))}
                      />
                    </>
                  ),
                },
                { value: "lines", label: say("views.lines"), content: <BudgetLines budget={budget} onAdd={addLine} /> },
              ]}
            />
          </>
        )}
      </LoadState>
      {isAddingSection && <NewBudgetSectionForm onClose={() => setAddingSection(false)} />}
      {addingTo && (
        <NewBudgetPlanItemForm
          sections={sections}
          section={addingTo === "any" ? undefined : addingTo}
          currency={budget.eventCurrency}
          onClose={() => setAddingTo(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
