import { addDays, differenceInCalendarDays, formatISO, parseISO } from "date-fns";
import type { TFunction } from "i18next";
import { dictionary, number, record, type Infer } from "@/kernel/api/record";

/** The most nights that one change touches. */
export const MOST_NIGHTS = 90;

export const SCOPES = ["All", "Weekends", "Weekdays"] as const;
export type Scope = (typeof SCOPES)[number];

export const dayAfter = (day: string, count = 1): string =>
  formatISO(addDays(parseISO(day), count), { representation: "date" });

const isWeekend = (night: string) => [5, 6].includes(parseISO(night).getDay());

/** The nights from the first to the last that the scope keeps; a weekend's are those of Friday and Saturday. */
export function nightsInScope(first: string, last: string, scope: Scope): string[] {
  if (!first || !last) return [];
  const count = Math.max(0, differenceInCalendarDays(parseISO(last), parseISO(first)) + 1);
  const nights = Array.from({ length: Math.min(count, 2000) }, (_, night) => dayAfter(first, night));
  return scope === "All" ? nights : nights.filter((night) => isWeekend(night) === (scope === "Weekends"));
}

export const BulkResult = record({ updatedCount: number, skippedCount: number, skippedReasons: dictionary(number) });

/** What to tell of a change to many nights, in this order. */
export function bulkResultMessages(
  { updatedCount: updated, skippedCount, skippedReasons }: Infer<typeof BulkResult>,
  t: TFunction<"accommodation">,
): { kind: "success" | "warning"; text: string }[] {
  const held = skippedReasons.in_hotel_block ?? 0;
  const skipped = Math.max(0, skippedCount - held);
  return [
    ...(skipped ? [{ kind: "warning" as const, text: t("inventory.bulkResultSkipped", { updated, skipped }) }] : []),
    ...(!skipped && (updated || !held)
      ? [{ kind: "success" as const, text: t("inventory.bulkResultUpdated", { count: updated }) }]
      : []),
    ...(held ? [{ kind: "warning" as const, text: t("inventory.bulkResultHeld", { count: held }) }] : []),
  ];
}
