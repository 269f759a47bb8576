/*
 * Draws a collapsible card around a group of budget lines, with their net in the display currency
 * as its status and a short text in place of the children when there are none.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import type { BudgetLine } from "./budget-lines";
import { netOf } from "./budget-totals";
import type { Budget } from "./useBudget";

interface BudgetLineGroupProps {
  heading: ReactNode;
  lines: readonly BudgetLine[];
  budget: Pick<Budget, "money" | "toDisplay">;
  isCollapsed: boolean;
  /**
   * Speaks of collapsed where the card reports open, so the value is turned round on its way out.
   */
  onCollapsedChange: (isCollapsed: boolean) => void;
  /** The lines themselves. */
  children: ReactNode;
}

/** Lines that belong together, with what they come to. */
export function BudgetLineGroup({ heading, lines, budget, children, ...fold }: BudgetLineGroupProps) {
  const { t } = useTranslation("eventBudget");
  // An empty group shows a dash instead of this net. Otherwise a net below zero takes the danger
  // colour, and exactly zero counts as positive.
  const net = netOf(lines, budget.toDisplay);
  return (
    <CollapsibleCard
      title={heading}
      closed={fold.isCollapsed}
      onOpenChange={(isOpen) => fold.onCollapsedChange(!isOpen)}
      status={
        <span
          className={cn(
            "tw:text-base tw:tabular-nums",
            lines.length > 0 && (net < 0 ? "tw:text-danger" : "tw:text-positive"),
          )}
        >
          {lines.length ? budget.money(net) : "—"}
        </span>
      }
    >
      {lines.length ? children : <p className="tw:text-ink-soft">{t("noLines")}</p>}
    </CollapsibleCard>
  );
}
