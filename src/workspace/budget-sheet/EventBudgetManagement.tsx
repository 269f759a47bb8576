/*
 * Shows the older budget as a sheet of nested sections with totals for each currency, and moves
 * the focus through its cells. useBudgetSheet brings the data and the writes, while this component
 * keeps what is being added and the element in which cells are found. All sections share the one
 * `adding` state, so starting a new row in one place ends it in another. The sections also feed
 * the totals and the text to copy.
 */
import { useRef, useState, type KeyboardEvent } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import type { BudgetItem } from "./budget-tree";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { isComposingKey } from "@/kit/browser/composing";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { toFigureCell, toTabbedText } from "@/kit/table/copied-text";
import { sectionAddress } from "../sections";
import { focusCell } from "./cells";
import { cellNamed, nextPosition, sheetLines, sheetTotals, type Position } from "./sheet";
import { NewSectionRow, SheetSection, type Adding } from "./SheetSection";
import { useBudgetSheet } from "./useBudgetSheet";

/** The event's older budget: sections in sections, edited like a spreadsheet. */
export function EventBudgetManagement() {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const { t: say } = useTranslation();
  const format = useFormat();
  const event = useOpenEvent();
  const sheet = useBudgetSheet();
  // focusCell looks for cells inside this element, so a position is enough to reach one.
  const area = useRef<HTMLDivElement>(null);
  const [adding, setAdding] = useState<Adding>(null);
  function add(next: Adding, focused?: Position): void {
    // Renders before the next line runs. Without flushSync, a cell that only appears with the new
    // state wouldn't be there yet for focusCell to find.
    flushSync(() => setAdding(next));
    if (focused) focusCell(area.current, focused);
  }
  const { sections, eventCurrency, team } = sheet;
  // `to: null` stands for the top level, outside of any section.
  const addSection = () => setAdding({ isSection: true, to: null });

  /** Tab goes from cell to cell, past the buttons between them. From the last one it leaves the sheet as usual. */
  function moveOn(key: KeyboardEvent): void {
    // The key may come from a field inside the cell, so the nearest element with a cell name
    // counts. A button outside the cells has none, and Tab keeps its usual effect there.
    const cell = (key.target as Element).closest<HTMLElement>("[data-cell]")?.dataset.cell;
    // Shift+Tab is left to the browser, and a Tab pressed while text is being composed belongs to
    // the input method.
    if (key.key !== "Tab" || key.shiftKey || !cell || isComposingKey(key)) return;
    const next = nextPosition(sections, cellNamed(cell));
    // Has to stand before preventDefault, or Tab would hold the focus in the last cell.
    if (!next) return;
    key.preventDefault();
    focusCell(area.current, next);
  }

  // The values must stay in the order of `columns` below, as the copied text matches them by
  // position only. Someone responsible who isn't found in the team appears as their id.
  const cellsOf = ({ name, cost, type, category, responsibleUsers }: BudgetItem) => [
    name,
    toFigureCell(cost),
    t(`optionType_${type}`),
    category && t(`optionCategory_${category}`, { defaultValue: category }),
    (responsibleUsers ?? []).map((id) => team.find(({ customerId }) => customerId === id)?.name ?? id).join(", "),
  ];
  const columns = ["Title", "Amount", "ExpenseRevenue", "Type", "AssignedTo"].map((column) => t(`column${column}`));

  const totals = sheetTotals(sections, eventCurrency);
  // Picks one figure from each total and keeps its currency, so amounts in different currencies
  // aren't added up. With revenue of 500 and expenses of 300 in one currency, the total budget
  // shows 200 for it.
  const amounts = (amountOf: (total: (typeof totals)[number]) => number) =>
    format.moneyList(totals.map((total) => ({ amount: amountOf(total), currency: total.currency })));

  // A new section at the top level is drawn after the last one; SheetSection gets the same
  // `adding` for rows further in. While something is being added, the sheet doesn't count as
  // empty, or the first new section would have nowhere to appear.
  return (
    <DashboardSectionShell
      title={t("title")}
      back={{ to: sectionAddress(event.id, "budget"), label: say("eventManagement:budget.title") }}
      secondaryActions={[
        sections.length > 0 && {
          label: t("copyLabel"),
          startIcon: "copy",
          // The titles go in as the first line, so that the columns are still named once the text
          // is pasted elsewhere.
          onClick: () => void copyAndTell(toTabbedText([columns, ...sheetLines(sections, cellsOf)]), say("copied")),
        },
      ]}
      actions={
        <Button disabled={!!adding || !sheet.loading.data} startIcon={<Icon name="plus" />} onClick={addSection}>
          {t("newSection")}
        </Button>
      }
    >
      <LoadState
        of={sheet.loading}
        isEmpty={() => !sections.length && !adding}
        empty={<EmptyState iconName="money" title={t("emptyHeading")} description={t("emptySubheading")} />}
      >
        {() => (
          // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it only hears of its cells' keys
          <div ref={area} className="tw:flex tw:flex-col tw:gap-4" onKeyDown={moveOn}>
            <StatStrip
              ariaLabel={t("totalBudget")}
              items={[
                { key: "expenses", label: t("expenses"), value: amounts(({ expenses }) => expenses) },
                { key: "revenue", label: t("revenue"), value: amounts(({ revenue }) => revenue) },
                {
                  key: "total",
                  label: t("totalBudget"),
                  value: amounts(({ revenue, expenses }) => revenue - expenses),
                },
              ]}
            />
            {sections.map((section) => (
              <SheetSection key={section.id} section={section} sheet={sheet} adding={adding} onAdd={add} />
            ))}
            {adding?.isSection && adding.to === null && (
              <NewSectionRow parentId={null} sheet={sheet} onClose={(saved) => add(null, saved)} />
            )}
          </div>
        )}
      </LoadState>
      {sheet.removeSection.dialog}
      {sheet.removeItem.dialog}
    </DashboardSectionShell>
  );
}
