/*
 * Keeps the settings for an event's sales report e-mails and sends the reports by the world's
 * clock. A PUT passes problemOf and goes to store, which raises the revision and calls plan; plan
 * sets a timer that sends the report and then plans the next one. The revision does two jobs: it
 * refuses a save based on outdated settings, and it silences timers set before the latest save.
 * Once the event has ended, the next report is the last and the settings switch themselves off.
 */
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { clockAt, momentAt } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { mainCurrencyOf, toDecimal, totalsOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { needSalesAnalytics } from "../report-answers.ts";

interface Choices {
  enabled: boolean;
  frequency: string;
  /**
   * From 1 for Monday to 7 for Sunday.
   */
  weekday: number;
  recipients: { email: string; name: string; locale: string; include_revenue: boolean }[];
}

interface SettingsRow extends Choices {
  id: string;
  revision: string;
  next_send_at?: string | null;
  updated_by?: string | null;
  updated_by_system?: boolean;
  updated_at?: string;
}

const settings = table<SettingsRow>();

/**
 * The row is created on first use, also by a GET, so a first save has to send revision "0".
 */
const settingsOf = (world: World, { id }: EventRow): SettingsRow =>
  settings(world).find(id) ??
  settings(world).add({ id, enabled: false, frequency: "daily", weekday: 1, recipients: [], revision: "0" });

const answerOf = (world: World, event: EventRow) => ({
  sales_report_emails: { ...settingsOf(world, event), timezone: event.timezone },
});

/** The next eight in the morning at the venue that fits the schedule. */
function nextSendOf(event: EventRow, { frequency, weekday }: Choices, now: Date): Date {
  // Starts at the venue's current day, held as midnight UTC so that adding DAY moves exactly one
  // calendar day. The loop ends only if some day matches: a weekday such as 1.5 would keep it
  // running for ever, which problemOf prevents.
  for (let day = new Date(clockAt(event, now).slice(0, 10)); ; day = new Date(day.getTime() + DAY)) {
    const at = momentAt(event, `${toApiDay(day)} 08:00:00`);
    // Strictly later than now, so planning at eight o'clock sharp, as after a report, gives a
    // later day. Sunday is 7 here and 0 for getUTCDay, hence the remainder.
    if (at > now && (frequency !== "weekly" || day.getUTCDay() === weekday % 7)) return at;
  }
}

function sendReport(world: World, event: EventRow, { recipients, frequency }: Choices): void {
  const currency = mainCurrencyOf(event);
  const now = world.now();
  const orders = salesOf(world, event.id).orders.filter(({ placedAt }) => placedAt <= +now);
  // By the venue's clocks, as the reports are sent: a day on which they change has an hour more or less.
  const days = frequency === "weekly" ? 7 : 1;
  // Where clocks go forward on 26 March, that day's report leaves at 07:00 UTC and the one before
  // at 08:00 UTC. Taking off 24 real hours would start at 07:00 UTC and count a sale of 07:30
  // twice.
  const since = +momentAt(event, toApiTime(fromApiTime(clockAt(event, now)) - days * DAY));
  // A sale at the very moment of a report belongs to that report, since the end is included above
  // and the start is not.
  const parts = { "In all": orders, "Since the last report": orders.filter(({ placedAt }) => placedAt > since) };
  for (const { email, locale, include_revenue } of recipients) {
    const money = new Intl.NumberFormat(locale, { style: "currency", currency });
    const lines = Object.entries(parts).map(([name, some]) => {
      const { tickets, revenue } = totalsOf(some, currency);
      const earned = include_revenue ? `, ${money.format(Number(toDecimal(revenue, currency)))}` : "";
      return `${name}: ${tickets.toLocaleString(locale)} tickets${earned}`;
    });
    sendMessage(world, { to: email, subject: `Sales report: ${event.displayName}`, text: lines.join("\n") });
  }
}

function store(world: World, event: EventRow, changes: Partial<SettingsRow>): void {
  const row = settingsOf(world, event);
  // The revision must change before plan runs, because plan remembers it for its timer.
  Object.assign(row, changes, { revision: String(Number(row.revision) + 1), updated_at: world.now().toISOString() });
  plan(world, event, row);
}

function plan(world: World, event: EventRow, row: SettingsRow): void {
  const { revision } = row;
  const due = row.enabled ? nextSendOf(event, row, world.now()) : null;
  row.next_send_at = due && due.toISOString();
  if (!due) return;
  world.clock.at(due, () => {
    // Timers are not cancelled. One set under revision "1" finds "2" after another save and does
    // nothing, so a report isn't sent twice.
    if (row.revision !== revision) return;
    sendReport(world, event, row);
    // Storing enabled as false leads back into plan, which clears next_send_at and sets no timer.
    // Otherwise planning goes on under the same revision, so a settings page that is open can
    // still be saved.
    if (hasEnded(world, event)) store(world, event, { enabled: false, updated_by: null, updated_by_system: true });
    else plan(world, event, row);
  });
}

function problemOf({ enabled, weekday, recipients }: Choices): string | undefined {
  // Comes first because the later checks need a real array. The comparison is strict, so the text
  // "1" is no weekday.
  if (![1, 2, 3, 4, 5, 6, 7].includes(weekday) || !Array.isArray(recipients)) return "These settings can't be read.";
  if (enabled && !recipients.length) return "The report needs somebody to go to.";
  // A malformed language tag would make Intl.NumberFormat throw while the report is being sent.
  if (recipients.some(({ email, locale }) => !isValidEmail(email) || !/^[a-z]{2}(-[A-Z]{2})?$/.test(locale)))
    return "Everybody needs an email address and a language.";
  const addresses = new Set(recipients.map(({ email }) => email.toLowerCase()));
  return addresses.size < recipients.length ? "An address is on the list twice." : undefined;
}

export function addReportEmailRoutes({ app, world }: Api): void {
  app.on(["GET", "PUT"], "/api/events/:id/sales-report-emails", async (c) => {
    const event = eventFor(c, "event.manage");
    needSalesAnalytics(world, event.ownerId);
    if (c.req.method === "GET") return c.json({ data: answerOf(world, event) });

    const { enabled, frequency, weekday, recipients, revision } = await readAttributes<SettingsRow>(c);
    const choices = { enabled, frequency, weekday, recipients };
    const { firstName, lastName } = userOf(c, world);
    // Nothing is awaited between comparing the revision and storing, so two saves from the same
    // revision can't both get through.
    const data = oncePerRequestKey(c, world, () => {
      if (revision !== settingsOf(world, event).revision)
        throw new Refusal(409, "Someone else changed these settings", { data: answerOf(world, event) });
      const problem = problemOf(choices);
      if (problem) throw new Refusal(422, problem, { code: "invalid_settings" });
      store(world, event, { ...choices, updated_by: `${firstName} ${lastName}`, updated_by_system: false });
      return answerOf(world, event);
    });
    return c.json({ data });
  });
}
