import { buildRecurrenceRule, parseRecurrenceRule, WEEKDAYS } from "../../../src/workspace/tasks/recurrence.ts";
import { DAY } from "../../clock.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";

const at = (day: string) => Date.parse(`${day}T00:00:00Z`);
/** 0 for Monday. */
const weekday = (ms: number) => (new Date(ms).getUTCDay() + 6) % 7;

/** From the last day of a month, a series that began on the 31st goes on there. */
function addMonths(day: string, months: number, firstDay: string): string {
  const [year = 0, month = 0, date = 0] = day.split("-").map(Number);
  const lastIn = (monthsOn: number) => new Date(Date.UTC(year, month + monthsOn, 0)).getUTCDate();
  const wanted = date === lastIn(0) ? Math.max(date, Number(firstDay.slice(8, 10))) : date;
  return toApiDay(Date.UTC(year, month - 1 + months, Math.min(wanted, lastIn(months))));
}

/** The day on which a repeated task is due next, and the rule from then on; nothing after its last time. */
export function nextOccurrence(rule: string, day: string, firstDay = day): { day: string; rule: string } | undefined {
  const recurrence = parseRecurrenceRule(rule);
  const { frequency, interval, byDay, end } = recurrence;
  const from = at(day);
  let next = toApiDay(from + interval * DAY);
  if (frequency === "monthly") next = addMonths(day, interval, firstDay);
  if (frequency === "yearly") next = addMonths(day, 12 * interval, firstDay);
  if (frequency === "weekly") {
    const monday = from - weekday(from) * DAY;
    const days = byDay.length ? byDay.map((code) => WEEKDAYS.indexOf(code)) : [weekday(from)];
    const candidates = [0, interval].flatMap((weeks) => days.map((each) => monday + (7 * weeks + each) * DAY));
    next = toApiDay(Math.min(...candidates.filter((ms) => ms > from)));
  }
  if (end.kind === "until" && next > end.date) return undefined;
  if (end.kind !== "count") return { day: next, rule };
  if (end.count <= 1) return undefined;
  return { day: next, rule: buildRecurrenceRule({ ...recurrence, end: { ...end, count: end.count - 1 } }) };
}

interface RepeatedTask {
  id: string;
  due_date: string | null;
  recurrence_rule: string | null;
  recurring_template_id: number | null;
}

/** What is different in the task that follows a finished one, in a series whose first task was due on `firstDay`. */
export function successorOf(world: World, { recurrence_rule: rule, ...task }: RepeatedTask, firstDay?: string | null) {
  const next = rule && nextOccurrence(rule, task.due_date ?? toApiDay(world.now()), firstDay ?? undefined);
  return (
    next && {
      due_date: next.day,
      recurrence_rule: next.rule,
      recurring_template_id: task.recurring_template_id ?? Number(task.id),
    }
  );
}
