/*
 * Turns a loosely typed API record into a budget item, with defaults for what is absent.
 */
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import type { BudgetItem } from "./budget-tree";

const textOf = (value: unknown) => readText(value) ?? "";

/** A line of the sheet as the API gives it; nothing for one without an id. */
export function mapBudgetItem(sent: unknown, sectionId = ""): BudgetItem[] {
  const item = readRecord(sent);
  const id = readText(item.id);
  // The list form lets callers flatten or destructure the result without a null check.
  if (!id) return [];
  const { responsibleUsers: users } = item;
  const name = textOf(item.name);
  // Only `true` and "expense" make an expense; an absent type gives revenue. Users sent as "21, 1"
  // become ["21", "1"].
  return [
    {
      id,
      sectionId: readText(item.sectionId) ?? sectionId,
      name,
      sectionName: name,
      cost: textOf(item.cost),
      costCurrency: readText(item.costCurrency) ?? null,
      type: item.type === true || item.type === "expense" ? "expense" : "revenue",
      category: textOf(item.category),
      responsibleUsers: (typeof users === "string" ? users.split(",") : readList(users))
        .map((user) => textOf(user).trim())
        .filter(Boolean),
    },
  ];
}
