/*
 * Shows one table row per section, with rename, estimate and removal in the row's menu and a
 * section's lines and recorded amounts when the row is expanded. rowOf first turns a section and
 * the budget's lines into figures in the display currency, and the columns and SectionDetails both
 * read that same row. Changes go out through useBudgetWrite, while forms hang on local state that
 * holds what is being edited. Where the budget has more than one currency, a card beneath lists
 * the totals per currency, unconverted.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { currentOf } from "@/kernel/lists/current-of";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { sectionAddress } from "../sections";
import { useWorkspace } from "../useWorkspace";
import type { BudgetActualItem, BudgetPlanSection } from "./budget";
import { isLive } from "./budget-lines";
import type { CurrencyTotals } from "./budget-plan";
import { BudgetLineTable } from "./BudgetLineTable";
import { BudgetActualForm, BudgetEstimateForm, BudgetSectionRenameForm } from "./forms";
import type { Budget } from "./useBudget";
import { useBudgetWrite } from "./useBudgetWrite";
import { useLineActions } from "./useLineActions";

interface BudgetPlanProps {
  budget: Budget;
  /**
   * Receives the whole table row, which still carries all the fields of its section besides the
   * figures. Forms for adding belong to the caller; those for renaming and estimating are opened
   * in this component.
   */
  onAddLine: (section: BudgetPlanSection) => void;
  onAddSection: () => void;
}

/** The budget's sections: what each may come to, what is planned in it, and what was really paid or taken. */
export function BudgetPlan({ budget, onAddLine, onAddSection }: BudgetPlanProps) {
  const { t } = useTranslation("eventBudget");
  const { t: say } = useTranslation("eventManagement");
  const { canManage } = useWorkspace();
  const write = useBudgetWrite();
  const column = useColumn<SectionRow>(budget.displayCurrency);
  // Holds the key and not the section itself. The section is looked up again on each render, so an
  // open form gets the section as the budget now has it, and disappears once the section is gone.
  const [opened, setOpened] = useState<{ key: string; form: "rename" | "estimate" }>();
  const section = budget.sections.find(({ key }) => key === opened?.key);
  const close = () => setOpened(undefined);

  // The revision is the one that the row was drawn from, so the request says which state of the
  // section it means to change. This goes by the section's key, whereas removal goes by its id.
  function clearEstimate({ key: sectionKey, revision: expectedRevision }: SectionRow): void {
    const attributes = { sectionKey, expectedRevision, clearEstimate: true };
    write.start({ method: "patch", path: "sections", attributes, notice: t("estimate.removed") });
  }
  // Unlike clearing an estimate, this passes a confirmation along. The revision travels in the
  // query string, as the request has no attributes.
  const remove = ({ id, revision, label }: SectionRow) =>
    write.start({
      method: "delete",
      path: `sections/${id}?expectedRevision=${revision}`,
      notice: t("sections.removed"),
      confirm: {
        title: t("sections.removeTitle", { section: label }),
        message: t("sections.removeMessage"),
        confirmLabel: t("sections.remove"),
        tone: "danger",
      },
    });
  // A row without a key stands for no stored section that could be renamed, estimated or removed,
  // so its menu is empty. The entry for removing an estimate is there only while the section has
  // one.
  function menuOf(row: SectionRow): Actions {
    const { key, estimate } = row;
    if (!key) return [];
    return [
      { label: t(estimate ? "estimate.edit" : "estimate.add"), onClick: () => setOpened({ key, form: "estimate" }) },
      estimate && { label: t("estimate.remove"), onClick: () => clearEstimate(row) },
      { label: t("sections.rename"), onClick: () => setOpened({ key, form: "rename" }) },
      { label: t("sections.remove"), variant: "danger", onClick: () => remove(row) },
    ];
  }

  return (
    <>
      <DataTable
        aria-label={t("views.plan")}
        data={budget.plan.map((each) => rowOf(each, budget))}
        getRowId={({ key }) => key}
        rowMenu={canManage ? menuOf : undefined}
        getExpandedContent={(row) => <SectionDetails section={row} budget={budget} onAddLine={() => onAddLine(row)} />}
        columns={[
          {
            key: "label",
            title: t("section"),
            sortable: true,
            width: "minmax(180px, 3fr)",
            // Notes whose condition fails come out as false or empty. The opposite type picks the
            // wording for others: in a cost section it is revenue, in an income section expenses.
            // A section that is still below its estimate has a negative beyond, hence the test for
            // more than zero.
            render: ({ label, type, others, estimate, limit, beyond, remark }) => (
              <NotedCell
                notes={[
                  say(`budgetPlan.${type === "revenue" ? "income" : "cost"}`),
                  remark,
                  others > 0 &&
                    say(`budget.${type === "revenue" ? "summaryExpenses" : "summaryRevenue"}`, {
                      amount: budget.money(others),
                    }),
                  beyond > 0 && t("estimate.exceeded", { amount: budget.money(beyond), estimate: budget.money(limit) }),
                  estimate?.note,
                ]}
              >
                <span className="tw:font-medium tw:text-ink">{label}</span>
              </NotedCell>
            ),
          },
          column.money("planned", t("csv.planned"), { isMobileSummary: true }),
          column.money("actual", t("csv.actual")),
          {
            key: "share",
            title: t("share"),
            width: "minmax(120px, 1.5fr)",
            isHiddenOnMobile: true,
            // No bar appears where nothing but live sales is planned, where nothing is recorded,
            // or where planned is 0, which would otherwise be divided by. With 30000 paid of 40000
            // planned the value is 75; with 45000 it is 112.5, and the bar turns to danger for a
            // cost but stays a success for income.
            render: ({ planned, actual, type, label, isPlanned }) =>
              isPlanned &&
              planned > 0 &&
              actual !== null && (
                <ProgressBar
                  value={(actual / planned) * 100}
                  tone={type === "expense" && actual > planned ? "danger" : "success"}
                  hasDotAtZero={false}
                  ariaLabel={labelled(label, t("share"))}
                />
              ),
          },
        ]}
      />
      {canManage && (
        <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={onAddSection}>
          {say("budget.actions.addSection")}
        </Button>
      )}
      {budget.byCurrency.isMultiCurrency && <CurrencyCard totals={budget.byCurrency.byCurrency} />}
      {write.dialog}
      {section && opened?.form === "rename" && <BudgetSectionRenameForm section={section} onClose={close} />}
      {section && opened?.form === "estimate" && (
        <BudgetEstimateForm section={section} currency={budget.eventCurrency} onClose={close} />
      )}
    </>
  );
}

/** A section with its figures in the display currency. */
function rowOf(section: BudgetPlanSection, { lines, toDisplay }: Budget) {
  // Each amount is converted before it is added, so lines in different currencies can share one
  // total.
  const sum = (amounts: readonly { amountCents: number | null; currency: string }[]) =>
    amounts.reduce((total, { amountCents, currency }) => total + toDisplay(amountCents, currency), 0);
  const { key, type, estimate, actualItems } = section;
  // All lines of the section, whichever their type. Only those of the section's own type make up
  // planned; the rest goes to others and is never set off against it. A cost section with 80000 of
  // costs and 5000 of income has planned 80000 and others 5000, not 75000.
  const own = lines.filter(({ category }) => category === key);
  const planned = own.filter((line) => line.type === type);
  // A payment marked isInLine is already part of its line's actualCents, so it is left out here;
  // otherwise a fee of 50000 would count as 100000. Lines with no actual, or one of 0, add no
  // entry, so that the section's actual stays null, meaning nothing recorded, and doesn't become
  // 0.
  const recorded = [
    ...actualItems.filter(({ isInLine }) => !isInLine),
    ...planned.flatMap(({ actualCents: amountCents, currency }) => (amountCents ? [{ amountCents, currency }] : [])),
  ];
  // 0 can mean no estimate, an estimate of 0, or one that came out as 0 in the display currency.
  // The check for beyond tells them apart: with lines of 120000, a limit of 100000 gives 20000 and
  // a true estimate of 0 gives 120000, but an estimate of 100000 shown as 0 gives 0.
  const limit = estimate ? toDisplay(estimate.amountCents, estimate.currency) : 0;
  return {
    ...section,
    planned: sum(planned),
    limit,
    /** What the lines come to beyond the estimate, where both can be shown in one currency. */
    beyond: estimate && !limit === !estimate.amountCents ? sum(planned) - limit : 0,
    /** Income among the costs, or the other way round. */
    others: sum(own.filter((line) => line.type !== type)),
    actual: recorded.length ? sum(recorded) : null,
    /** Sales alone are no plan. */
    isPlanned: planned.some((line) => !isLive(line)),
    remark: own.find((line) => line.remark)?.remark,
  };
}
/**
 * Taken from what rowOf returns, so a figure added there is at once known to the columns and the
 * details.
 */
type SectionRow = ReturnType<typeof rowOf>;

function CurrencyCard({ totals }: { totals: CurrencyTotals[] }) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "currencies" });
  const column = useColumn<CurrencyTotals>();
  return (
    <Card title={t("title")} subtitle={t("hint")}>
      <DataTable
        aria-label={t("title")}
        data={totals}
        getRowId={({ currency }) => currency}
        columns={[
          { key: "currency", title: t("currency"), isMobileSummary: true },
          column.money("estimatedExpenseCents", t("estimatedCosts"), {
            // The flag separates a total of 0 from no figure at all: without an estimate the cell
            // gets null. The other three columns do the same with their own flags.
            value: (row) => (row.hasExpenseEstimate ? row.estimatedExpenseCents : null),
          }),
          column.money("actualExpenseCents", t("actualCosts"), {
            value: (row) => (row.hasExpenseActual ? row.actualExpenseCents : null),
          }),
          column.money("estimatedRevenueCents", t("estimatedIncome"), {
            value: (row) => (row.hasRevenueEstimate ? row.estimatedRevenueCents : null),
          }),
          column.money("actualRevenueCents", t("actualIncome"), {
            value: (row) => (row.hasRevenueActual ? row.actualRevenueCents : null),
          }),
        ]}
      />
    </Card>
  );
}

interface SectionDetailsProps {
  section: SectionRow;
  budget: Budget;
  onAddLine: () => void;
}

function SectionDetails({ section, budget, onAddLine }: SectionDetailsProps) {
  const { t } = useTranslation("eventBudget");
  const { t: say } = useTranslation("eventManagement");
  // Two separate rights: canManage allows adding planned lines, canRecordBudgetActuals allows
  // recording what was paid or taken. Someone may have one without the other.
  const { canManage, permissions } = useWorkspace();
  const lineActions = useLineActions(budget);
  // Either the item being edited or "new" for one that doesn't exist yet; the form is shown as
  // long as this is set.
  const [recorded, setRecorded] = useState<BudgetActualItem | "new">();
  // Empty actualItems don't prove that nothing was recorded, as ticket sales carry their actual in
  // the line. The text for "none" therefore also asks that the row's actual be null.
  const { key, label, type, actualItems } = section;
  // Not filtered by type, so income in a cost section is listed here although the planned figure
  // leaves it out.
  const lines = budget.lines.filter(({ category }) => category === key);
  const addButton = (text: string, onClick: () => void) => (
    <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" size={16} />} onClick={onClick}>
      {text}
    </Button>
  );

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <SectionHeader
        level={3}
        title={t("csv.planned")}
        actions={canManage && !!key && addButton(say("budget.actions.addLineItem"), onAddLine)}
      />
      {lines.length > 0 ? (
        <BudgetLineTable
          label={labelled(label, t("csv.planned"))}
          lines={lines}
          budget={budget}
          isInSection
          menuOf={lineActions.menuOf}
          onOpen={lineActions.onOpen}
        />
      ) : (
        <p className="tw:text-ink-soft">{t("noLines")}</p>
      )}
      <SectionHeader
        level={3}
        title={t("csv.actual")}
        actions={
          permissions.canRecordBudgetActuals &&
          !!key &&
          addButton(t(`actual.${type === "revenue" ? "income" : "cost"}.record`), () => setRecorded("new"))
        }
      />
      {actualItems.length > 0 ? (
        <ActualTable section={section} onEdit={setRecorded} />
      ) : (
        section.actual === null && <p className="tw:text-ink-soft">{t("actual.none")}</p>
      )}
      {lineActions.dialogs}
      {recorded && (
        <BudgetActualForm
          section={section}
          item={currentOf(actualItems, recorded)}
          currency={budget.eventCurrency}
          onClose={() => setRecorded(undefined)}
        />
      )}
    </div>
  );
}

function ActualTable({ section, onEdit }: { section: BudgetPlanSection; onEdit: (item: BudgetActualItem) => void }) {
  const { t } = useTranslation("eventBudget");
  const format = useFormat();
  const column = useColumn<BudgetActualItem>();
  const navigate = useNavigate();
  const { eventId, permissions } = useWorkspace();
  // Without this right the rows can neither be clicked nor have a menu, and the table is only for
  // reading.
  const mayRecord = permissions.canRecordBudgetActuals;
  const write = useBudgetWrite();
  // Payments are kept with the contracts, so they lead there; any other item goes to the form in
  // SectionDetails.
  const open = (item: BudgetActualItem) =>
    item.isPayment ? void navigate(sectionAddress(eventId, "contracts", { view: "payments" })) : onEdit(item);
  return (
    <>
      <DataTable
        aria-label={labelled(section.label, t("csv.actual"))}
        data={section.actualItems}
        getRowId={({ id }) => id}
        onRowClick={mayRecord ? open : undefined}
        rowMenu={
          mayRecord
            ? (item) =>
                item.isPayment
                  ? [{ label: t("actual.openPayments"), onClick: () => open(item) }]
                  : [
                      { label: t("edit"), onClick: () => onEdit(item) },
                      {
                        label: t("actual.remove"),
                        variant: "danger",
                        // Offered only for items that aren't payments: a payment's id is built as
                        // "payment-" and the id of the payment, and names no entry under actuals.
                        onClick: () =>
                          write.start({
                            method: "delete",
                            path: `actuals/${item.id}`,
                            notice: t("actual.removed", { name: item.label }),
                            confirm: {
                              title: t("actual.removeTitle", { name: item.label }),
                              confirmLabel: t("actual.remove"),
                              tone: "danger",
                            },
                          }),
                      },
                    ]
            : undefined
        }
        columns={[
          {
            key: "label",
            title: t("line"),
            width: "minmax(220px, 4fr)",
            sortable: true,
            // The day is formatted only if there is one, since incurredOn may be null.
            render: ({ label, incurredOn, note, isPayment }) => (
              <NotedCell notes={[isPayment && t("actual.payment"), incurredOn && format.venueDay(incurredOn), note]}>
                <span className="tw:font-medium tw:text-ink">{label}</span>
              </NotedCell>
            ),
          },
          column.money("amountCents", t("amount"), { isMobileSummary: true }),
        ]}
      />
      {write.dialog}
    </>
  );
}
