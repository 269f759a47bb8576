/*
 * Lists the budget's lines with filters, a search and a choice of grouping. The lines are first
 * narrowed to those that pass every filter, and then shown as one table or split by section, stage
 * or day, so each grouping works on the same selection. The filters come from useListAddress,
 * whereas which groups are folded is local state. Opening a line and its menu both go through
 * useLineActions, whose dialogs are drawn at the end.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { StageBadge } from "@/kit/badges/StageBadge";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { FilterBar } from "@/kit/table/FilterBar";
import { searchFor } from "@/kit/values/typed-search";
import { useWorkspace } from "../useWorkspace";
import type { BudgetLine } from "./budget-lines";
import { BudgetLineGroup } from "./BudgetLineGroup";
import { BudgetLineTable } from "./BudgetLineTable";
import { linesByDay, linesBySection, linesByStage, type LineGroup } from "./line-groups";
import type { Budget } from "./useBudget";
import { useLineActions } from "./useLineActions";

/**
 * These are the values of the lines filter and also the last part of the labels' translation keys.
 * The "by" at the start matters as well: it picks the text shown when the filters leave nothing.
 */
const GROUPINGS = ["all", "sections", "byStage", "byDay"] as const;

interface BudgetLinesProps {
  /**
   * The whole budget is needed here, since the tables and the line actions take it too.
   */
  budget: Budget;
  /** None for those who may only read. */
  onAdd?: () => void;
}

/** Every line of the budget, from wherever it comes. */
export function BudgetLines({ budget, onAdd }: BudgetLinesProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budget" });
  const { t: say } = useTranslation("eventBudget");
  const format = useFormat();
  const { participant } = useWorkspace();
  const actions = useLineActions(budget);
  // An empty string means that a filter is off. Clearing the bar resets type, source and category,
  // but keeps the grouping and the choice to show hidden lines.
  const { filters, setFilters, filterBar, isNarrowed } = useListAddress({
    filters: { lines: "all", type: "", source: "", category: "", hidden: "" },
  }).controls;
  // Goes by group key, and a key that is missing means open. One record serves all the groupings.
  const [collapsed, setCollapsed] = useState<Record<string, boolean>>({});
  const { lines, sections, stages, days } = budget;

  // Must stay below the hooks, which React needs in the same order on each render. It looks at all
  // lines, hidden ones included; a budget whose lines are merely filtered out gets the other empty
  // state further down.
  if (!lines.length)
    return (
      <EmptyState
        iconName="money"
        title={t("empty.noLines")}
        description={t(onAdd ? "empty.derivedHintEditable" : "empty.derivedHintReadOnly", {
          participant: format.inSentence(participant.singular),
        })}
        actions={
          onAdd && (
            <Button variant="tertiary" onClick={onAdd}>
              {t("actions.addFirstLine")}
            </Button>
          )
        }
      />
    );

  const isFound = searchFor(filterBar.search.value);
  // Counted before the other filters apply, so the button for hidden lines doesn't come and go as
  // they change.
  const hiddenCount = lines.filter(({ isHidden }) => isHidden).length;
  // A line must pass every condition. The source filter knows two sides, manual and everything
  // else: with "auto" chosen, a manual line gives true === false and drops out, while a line of
  // any other kind gives false === false and stays.
  const shown = lines.filter(
    (line) =>
      (filters.hidden || !line.isHidden) &&
      (!filters.type || line.type === filters.type) &&
      (!filters.source || (line.source.kind === "manual") === (filters.source === "manual")) &&
      (!filters.category || line.category === filters.category) &&
      isFound(line.label, line.item?.note, line.item?.group),
  );
  // Inside a section the table has neither section column nor totals, as the heading already gives
  // the name and the net. Groups by stage or day keep both.
  const table = (label: string, own: readonly BudgetLine[], isInSection = false) => (
    <BudgetLineTable
      label={label}
      lines={own}
      budget={budget}
      isInSection={isInSection}
      hasTotals={!isInSection}
      menuOf={actions.menuOf}
      onOpen={actions.onOpen}
    />
  );
  // A group whose "of" is undefined holds the lines that belong nowhere and is headed as
  // unassigned. The text also labels the table and so must be a string, while the heading may be
  // any node and falls back to the text.
  const groupsWith = (groups: LineGroup[], headingOf: (name: string) => { text: string; heading?: ReactNode }) =>
    groups.map(({ key, of, lines: own }) => {
      const { text, heading = text } = of === undefined ? { text: say("unassigned") } : headingOf(of);
      return (
        <BudgetLineGroup
          key={key}
          heading={heading}
          lines={own}
          budget={budget}
          isCollapsed={collapsed[key] ?? false}
          onCollapsedChange={(isCollapsed) => setCollapsed((now) => ({ ...now, [key]: isCollapsed }))}
        >
          {table(text, own, filters.lines === "sections")}
        </BudgetLineGroup>
      );
    });

  // Maps each filter value to the end of its translation key: "expense" in typeFilter reads
  // typeFilter.expenses.
  const options = (group: string, values: Record<string, string>) =>
    Object.entries(values).map(([value, key]) => ({ value, label: t(`${group}.${key}`) }));
  // Each name must be a key of the filters, since it is used to read, set and count them. The
  // literal types kept by "as const" let the compiler check that.
  const choices = [
    {
      name: "type",
      all: t("typeFilter.all"),
      options: options("typeFilter", { expense: "expenses", revenue: "revenue" }),
    },
    {
      name: "source",
      all: t("sourceFilter.all"),
      options: options("sourceFilter", { auto: "autoDerived", manual: "manual" }),
    },
    {
      name: "category",
      all: t("categoryFilter.all"),
      options: sections.map(({ key, label }) => ({ value: key, label })),
    },
  ] as const;

  return (
    <>
      <FilterBar
        {...filterBar}
        activeCount={choices.filter(({ name }) => filters[name]).length}
        onClear={() => setFilters({ type: "", source: "", category: "" })}
        search={{ ...filterBar.search, placeholder: t("search.placeholder") }}
        end={
          <>
            {hiddenCount > 0 && (
              <Button
                variant="ghost"
                aria-pressed={!!filters.hidden}
                onClick={() => setFilters({ hidden: filters.hidden ? "" : "1" })}
              >
                {t(filters.hidden ? "actions.showingHidden" : "actions.showHidden", { hiddenCount })}
              </Button>
            )}
            <SegmentedSwitch
              ariaLabel={say("groupBy")}
              isAutoWidth
              options={GROUPINGS.map((value) => ({ value, label: t(`viewMode.${value}`) }))}
              value={filters.lines}
              onChange={(value) => setFilters({ lines: value })}
            />
          </>
        }
      >
        {choices.map(({ name, all, options: offered }) => (
          <Select
            key={name}
            ariaLabel={say(`filters.${name}`)}
            placeholder={all}
            isClearable
            options={offered}
            value={offered.find(({ value }) => value === filters[name]) ?? null}
            onChange={(option) => setFilters({ [name]: option?.value ?? "" })}
          />
        ))}
      </FilterBar>
      {!shown.length && (
        <EmptyState
          title={filters.lines.startsWith("by") ? say("noneInFilters") : t("empty.noMatches")}
          description={isNarrowed && t("empty.filterHint")}
        />
      )}
      {shown.length > 0 && filters.lines === "all" && table(t("title"), shown)}
      {shown.length > 0 &&
        filters.lines === "sections" &&
        groupsWith(linesBySection(shown, sections), (key) => ({
          text: sections.find((section) => section.key === key)!.label,
        }))}
      {shown.length > 0 &&
        filters.lines === "byDay" &&
        (days.length ? (
          groupsWith(linesByDay(shown, days), (day) => ({ text: format.venueDay(day) }))
        ) : (
          <EmptyState title={say("noDays")} description={say("noDaysHint")} />
        ))}
      {shown.length > 0 &&
        filters.lines === "byStage" &&
        (stages.length ? (
          <>
            <CombinedFees lines={linesByStage(shown, stages).at(-1)!.lines} />
            {groupsWith(linesByStage(shown, stages), (id) => {
              // Relies on the groups being named by ids from the same stages; an id not among them
              // would throw here.
              const { name, color } = stages.find((stage) => stage.id === id)!;
              return {
                text: name,
                heading: <StageBadge name={name} color={color} labelClassName="tw:text-base tw:text-ink" />,
              };
            })}
          </>
        ) : (
          <EmptyState title={say("noStages")} description={say("noStagesHint")} />
        ))}
      {actions.dialogs}
    </>
  );
}

/** Fees for sets on several stages, which nobody has given to one of them. */
function CombinedFees({ lines }: { lines: readonly BudgetLine[] }) {
  // Receives the last group that linesByStage returns and counts those of its lines that have
  // sets. At zero the result is false, which React draws as nothing.
  const { t } = useTranslation("eventBudget");
  const count = lines.filter(({ sets }) => sets).length;
  return count > 0 && <Callout iconName="warning">{t("combinedFees", { count })}</Callout>;
}
