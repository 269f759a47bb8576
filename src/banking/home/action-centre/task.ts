/*
 * Describes an action centre task, its queries and the rules by which it is shown. Deadlines are
 * judged from the task's own times and a `nowMs` given by the caller, so the functions read no
 * clock and give the same answer for the same input. Texts are looked up by the codes in the task,
 * with fallbacks for codes that have no translation.
 */
import { getI18n } from "react-i18next";
import { id, list, moment, number, record, text, type Infer } from "@/kernel/api/record";
import { readDate } from "@/kernel/format/dates";
import { bankingKey } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { batchAddress } from "../../paying/payout-batch";

export const ActionCentreTask = record({
  id,
  taskCode: text,
  ownerRole: text,
  severity: text,
  /** "resolved", or one of the open statuses. */
  status: text,
  version: number,
  dueAt: moment,
  resolvedAt: moment,
  slaSeconds: number,
  latestEventAt: moment,
  subject: record({ type: text, id: text, label: text }),
  amount: text,
  currency: text,
  history: list(record({ action: text, at: moment, by: record({ name: text }), note: text })),
});
export type ActionCentreTask = Infer<typeof ActionCentreTask>;

/**
 * Serves as the list's path and as the start of each task's own path.
 */
export const TASKS_PATH = "action-center/tasks";
export const tasksKey = bankingKey("action-center");

/** Takes the filters `status` ("open" or "resolved"), `severity` and `owner_role`. */
export const tasksQuery = (brandId: string) =>
  bankingPagedQuery({ key: tasksKey(brandId, "list"), path: TASKS_PATH, of: ActionCentreTask, paging: "cursor" });

/**
 * Only the fields that the deadline rules need, so they can be called without a whole task.
 */
type Timing = Pick<ActionCentreTask, "status" | "dueAt" | "resolvedAt" | "slaSeconds">;

/**
 * Undefined when there is no readable date; the functions below rely on that to tell a missing
 * time from a real one.
 */
const msOf = (at: string) => readDate(at, "UTC")?.getTime();

/**
 * A resolved task is judged by when it was resolved and never by `nowMs`, so its state no longer
 * changes as time passes. Finishing exactly at the deadline is on time, whereas an open task is
 * overdue from that same instant.
 */
export function actionTaskSlaState(task: Timing, nowMs: number) {
  const [due, resolved] = [msOf(task.dueAt), msOf(task.resolvedAt)];
  if (task.status === "resolved") {
    if (due === undefined || resolved === undefined) return "resolved";
    return resolved <= due ? "resolved_on_time" : "resolved_late";
  }
  if (due === undefined) return "no_deadline";
  if (due <= nowMs) return "overdue";
  // Times 250 gives a quarter of the window in milliseconds: with 86,400 seconds, a task turns
  // urgent when 21,600,000 ms, or 6 hours, are left.
  return due - nowMs <= task.slaSeconds * 250 ? "urgent" : "on_track";
}

export type SlaState = ReturnType<typeof actionTaskSlaState>;

/** How much of its window a task has used, from 0 to 100. */
export function taskProgress(task: Timing, nowMs: number): number {
  const due = msOf(task.dueAt);
  // Without a deadline or a window there is nothing to divide by, so only the status counts.
  if (due === undefined || !task.slaSeconds) return task.status === "resolved" ? 100 : 0;
  // The share of the window still left: 15 minutes of a 3,600-second window is 0.25, giving 75.
  // Past the deadline it is negative, and the clamp holds the result at 100.
  const left = (due - (msOf(task.resolvedAt) ?? nowMs)) / (task.slaSeconds * 1000);
  return Math.round(100 * Math.min(1, Math.max(0, 1 - left)));
}

/** The bank's decimal text with the locale's signs; its digits stay as they were sent. */
export function formatDecimalAmount(amountText: string, currency: string, locale: string): string {
  const [, sign, whole, fraction] = /^(-?)(\d+)(?:\.(\d+))?$/.exec(amountText) ?? [];
  // Text that isn't a plain decimal is shown as it came, after the currency.
  if (!whole) return `${currency} ${amountText}`;
  // The sample is formatted only to learn the locale's signs, so it has to be negative, grouped
  // and fractional. The amount itself never becomes a number, which could round a long one or drop
  // its final zeros.
  const parts = new Intl.NumberFormat(locale).formatToParts(-12_345.6);
  const signOf = (type: string, usual: string) => parts.find((part) => part.type === type)?.value ?? usual;
  // Puts a separator wherever a multiple of three digits remains: "1234567" becomes "1,234,567".
  // The \B prevents one in front of "123456".
  const grouped = whole.replaceAll(/\B(?=(\d{3})+$)/g, signOf("group", ","));
  return `${currency} ${sign && signOf("minusSign", "-")}${grouped}${fraction ? signOf("decimal", ".") + fraction : ""}`;
}

export function taskTexts({ taskCode, ownerRole, severity }: ActionCentreTask) {
  const i18n = getI18n();
  // False when there is no translation, so the `||` below can take over and a raw key is never
  // shown. `advice` has no fallback and may stay false.
  const known = (key: string) => i18n.exists(`banking:actionCenter.${key}`) && i18n.t(`banking:actionCenter.${key}`);
  return {
    title: known(`taskCodes.${taskCode || "other"}`) || i18n.t("banking:actionCenter.taskCodes.other"),
    advice: known(`advice.${taskCode || "other"}`),
    owner: (ownerRole && known(`owners.${ownerRole}`)) || "—",
    severity: (severity && known(`severity.${severity}`)) || "—",
  };
}

/** The page on which the task is dealt with. */
export function subjectAddress(
  brandId: string,
  { type, id: subjectId }: ActionCentreTask["subject"],
): string | undefined {
  // A Map gives undefined for an unknown type, even one named like an object's built-in property.
  // Beneficiaries lead to their list, as that address carries no id.
  const [bank, encoded] = [`/brand/${brandId}/banking`, encodeURIComponent(subjectId)];
  return new Map([
    ["transfer", `${bank}/transfers?transfer=${encoded}`],
    ["payout_batch", batchAddress(brandId, subjectId)],
    ["beneficiary", `${bank}/beneficiaries`],
    ["event", `${bank}/events/${encoded}`],
  ]).get(type);
}
