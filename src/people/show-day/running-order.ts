import { textValues } from "@/kernel/api/fallback-fields";
import { flag, list, optional, number, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { showDayPath } from "../cues";

const OrderFix = record({
  /** "shift" moves one cue, "shift_with_later" also those after it. */
  kind: text,
  params: textValues,
  /** The server's sentence, where there is no text of ours. */
  message: text,
  /** It would change a day that is locked. */
  locked: flag,
});
export type OrderFix = Infer<typeof OrderFix>;

const OrderIssue = record({
  key: text,
  code: text,
  message: text,
  params: textValues,
  /** "clash", or "check" for what may be intended. */
  severity: text,
  stageId: optional(text),
  cueIds: list(text),
  fixes: list(OrderFix),
});
export type OrderIssue = Infer<typeof OrderIssue>;

/** What is wrong with a day's running order. */
export const orderCheckQuery = (eventId: string, day: string) => ({
  ...recordQuery({
    path: `${showDayPath(eventId)}/running-order/check`,
    params: { day },
    of: record({ issues: list(OrderIssue) }),
  }),
  meta: { follows: ["cue", "stage", "programming_item", "travel_reservation"] },
});

/** What applies to every stage that has no rule of its own. In minutes. */
const OrderSettings = record({
  minChangeoverMinutes: optional(number),
  actTurnaroundMinutes: optional(number),
  arrivalBufferMinutes: optional(number),
  version: number,
});
export type OrderSettings = Infer<typeof OrderSettings>;

export const orderSettingsQuery = (eventId: string) =>
  recordQuery({ path: `${showDayPath(eventId)}/running-order/settings`, of: OrderSettings });
