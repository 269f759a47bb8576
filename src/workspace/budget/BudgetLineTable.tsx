/*
 * Shows budget lines as a table with a column for costs and one for income, both in the display
 * currency. Each line fills the column of its own type and leaves the other blank. The same
 * conversion feeds the cells, the copied values and the footer totals, so they agree with one
 * another. What else is known of a line goes into the notes in its first cell.
 */
import { useTranslation } from "react-i18next";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import type { Actions } from "@/kit/actions/Actions";
import { toFigureCell } from "@/kit/table/copied-text";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { useWorkspace } from "../useWorkspace";
import { budgetLineSourceLabels, isLive, type BudgetLine } from "./budget-lines";
import { estimateOf } from "./budget-totals";
import type { Budget } from "./useBudget";

interface BudgetLineTableProps {
  label: string;
  lines: readonly BudgetLine[];
  budget: Budget;
  /** Leaves the section out where the heading says it. */
  isInSection?: boolean;
  /**
   * Even when set, the footer appears from two lines up, as the total of a single line would
   * repeat it.
   */
  hasTotals?: boolean;
  menuOf?: (line: BudgetLine) => Actions;
  onOpen?: (line: BudgetLine) => void;
}

export function BudgetLineTable({
  label,
  lines,
  budget,
  isInSection,
  hasTotals,
  menuOf,
  onOpen,
}: BudgetLineTableProps) {
  const { t } = useTranslation("eventBudget");
  const { t: say } = useTranslation("eventManagement");
  const format = useFormat();
  const column = useColumn<BudgetLine>(budget.displayCurrency);
  const { participant } = useWorkspace();
  const { sections, stages, toDisplay, displayCurrency } = budget;

  // Gives an empty string for a line whose category matches no section; the cell then shows a
  // dash, while the column's value stays empty.
  const sectionName = ({ category }: BudgetLine) => sections.find(({ key }) => key === category)?.label ?? "";
  function notesOf(line: BudgetLine) {
    // An actual of null or zero leaves this empty, and with it the note that the line is paid.
    const actual = line.actualCents ? format.money(line.actualCents, line.currency) : "";
    // Some of what is sold may still be to be paid, such as a table's balance or an invoice.
    const isPaid = !!actual && !isLive(line);
    // Entries that don't apply stay in the list as false, null, undefined or empty text. The
    // line's own currency is noted when it differs from the one on display, because the columns
    // show the converted amount alone.
    return [
      budgetLineSourceLabels(line, format.inSentence(participant.singular), t).rowLabel,
      line.remark,
      line.item?.done && say("budgetPlan.done"),
      line.item?.group,
      stages.find(({ id }) => id === line.stageId)?.name,
      line.eventDate && format.venueDay(line.eventDate),
      line.item?.note,
      line.currency !== displayCurrency && format.money(line.amountCents, line.currency),
      isPaid && t("paid", { amount: actual }),
      isLive(line) && line.actualCents !== line.amountCents && t("soldInPlan", { amount: actual }),
      line.isHidden && t("hidden"),
    ];
  }
  // The line type doubles as the column's key, by which the footer picks its total; renaming one
  // without the other would lose the totals.
  function amountColumn(type: BudgetLine["type"], title: string) {
    const valueOf = (line: BudgetLine) =>
      line.type === type && line.amountCents !== null ? estimateOf(line, toDisplay) : null;
    // Tells three cases apart: a line of the other type is blank, one of this type without an
    // amount says so in words, and the rest show the converted estimate. Both conditions under
    // which valueOf gives null are ruled out by then, hence the assertion.
    function write(line: BudgetLine): string {
      if (line.type !== type) return "";
      return line.amountCents === null ? say("budgetPlan.noAmount") : budget.money(valueOf(line)!);
    }
    return column.money(type, title, {
      value: valueOf,
      render: write,
      renderMobile: (line) => write(line) && labelled(title, write(line)),
      isMobileSummary: true,
      // All are in the display currency, whatever the line's own.
      copyValueNormalizer(line) {
        // A missing amount is copied as an empty cell, not as zero.
        const value = valueOf(line);
        return value === null ? "" : toFigureCell(minorToDecimal(value, displayCurrency));
      },
    });
  }
  // Adds up converted estimates, as the raw amounts may be in different currencies. With costs of
  // 200 and 100 and income of 500, the expense total is 300.
  const totalOf = (type: BudgetLine["type"]) =>
    lines.reduce((sum, line) => sum + (line.type === type ? estimateOf(line, toDisplay) : 0), 0);

  return (
    <DataTable
      aria-label={label}
      data={lines}
      getRowId={({ id }) => id}
      emptyViewProps={{ emptyDataTitle: say("budget.empty.noMatches") }}
      onRowClick={onOpen}
      rowMenu={menuOf}
      footer={
        hasTotals && lines.length > 1
          ? ({ key }) =>
              (key === "label" && t("total")) ||
              ((key === "expense" || key === "revenue") && format.money(totalOf(key), displayCurrency))
          : undefined
      }
      columns={[
        {
          key: "label",
          title: t("line"),
          sortable: true,
          width: "minmax(220px, 4fr)",
          render: (line) => (
            <NotedCell notes={notesOf(line)}>
              <span className="tw:font-medium tw:text-ink">{line.label}</span>
            </NotedCell>
          ),
        },
        ...(isInSection
          ? []
          : [
              {
                key: "category",
                title: t("section"),
                sortable: true,
                width: "minmax(120px, 1.5fr)",
                value: sectionName,
                render: (line: BudgetLine) => sectionName(line) || "—",
              },
            ]),
        amountColumn("expense", say("budgetPlan.cost")),
        amountColumn("revenue", say("budgetPlan.income")),
      ]}
    />
  );
}
