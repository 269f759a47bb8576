/*
 * Parses an event's report e-mail settings and carries them through an edit. draftOf narrows the
 * parsed settings to what the form may change, validateSalesReportRecipients checks that draft,
 * and bodyOf shapes it for the request. When a save fails, classifySalesReportSaveError sorts the
 * failure; for a conflict it parses the server's copy with the same record, so that
 * diffSalesReportSettings can compare it and overTheirs can merge the user's edits into it. People
 * are matched by trimmed, lower-cased address throughout, and the revision stays with the draft
 * into the request body.
 */
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { isValidEmail } from "@/kit/values/email-address";
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import { readRecord, toNumberOr } from "@/kernel/api/loose-values";
import { field, list, oneOf, parse, record, text, type Infer } from "@/kernel/api/record";
import { withEdits } from "@/kernel/form/form-values";
import { recordQuery } from "@/kernel/cache/queries";
import { reportProblemOf } from "../../report-problem";
import { textOrNull } from "../report-fields";

export const FREQUENCIES = ["daily", "weekly"] as const;
export const WEEKDAYS = [1, 2, 3, 4, 5, 6, 7];
export const RECIPIENT_LIMIT = 20;
export const NAME_LIMIT = 100;
/**
 * Applies when neither the body nor the header of a busy answer names a positive wait.
 */
const DEFAULT_WAIT_SECONDS = 10;

const Recipient = record({ email: text, name: text, locale: text, includeRevenue: onlyTrue });
export type Recipient = Infer<typeof Recipient>;

/**
 * Parsing repairs instead of rejecting: a weekday sent as "5" becomes 5, while 0, 8 or unreadable
 * text becomes 1. Recipients without an address are dropped here, so a stored entry with just a
 * name never reaches the form.
 */
export const SalesReportSettings = record({
  enabled: onlyTrue,
  frequency: oneOf(...FREQUENCIES),
  /** From Monday, 1, to Sunday, 7. */
  weekday: field((value) => WEEKDAYS.find((day) => day === Number(value)) ?? 1),
  recipients: field((value) => parse(list(Recipient), value).filter(({ email }) => email.trim())),
  revision: text,
  nextSendAt: textOrNull,
  timezone: textOrNull,
  updatedBy: textOrNull,
  updatedBySystem: onlyTrue,
  updatedAt: textOrNull,
});
export type SalesReportSettings = Infer<typeof SalesReportSettings>;
export type Schedule = Pick<SalesReportSettings, "frequency" | "weekday">;
export type SettingsDraft = Schedule & Pick<SalesReportSettings, "enabled" | "recipients" | "revision">;

export const SettingsAnswer = record({ salesReportEmails: SalesReportSettings });
export const settingsPath = (eventId: string) => `events/${eventId}/sales-report-emails`;
export const settingsQuery = (eventId: string) => recordQuery({ path: settingsPath(eventId), of: SettingsAnswer });

/** Whoever opens the settings while nobody gets the report means to switch it on. */
export const draftOf = ({ enabled, frequency, weekday, recipients, revision }: SalesReportSettings): SettingsDraft => ({
  enabled: enabled || !recipients.length,
  frequency,
  weekday,
  recipients,
  revision,
});

/**
 * The locale and the revenue choice don't count, so a freshly added row stays blank until a name
 * or an address is typed.
 */
const isBlank = ({ name, email }: Recipient) => !name.trim() && !email.trim();
/**
 * For comparing only; bodyOf sends the address trimmed but with its case kept.
 */
const addressOf = ({ email }: Recipient) => email.trim().toLowerCase();

/** The user's changes over a colleague's. Somebody whom both have added gets one email. */
export function overTheirs(theirs: SettingsDraft, before: SettingsDraft, own: SettingsDraft): SettingsDraft {
  // Frequency and weekday are handed over as one group, since a weekday matters only together with
  // a weekly frequency.
  const merged = withEdits(theirs, before, own, [["frequency", "weekday"]]);
  // A row stays only if its address is first found at its own place. With bo@, ann@, BO@ the third
  // looks up place 0, not 2, and is dropped. Several rows without an address collapse into one in
  // the same way.
  const addresses = merged.recipients.map(addressOf);
  return {
    ...merged,
    recipients: merged.recipients.filter((_, place) => addresses.indexOf(addresses[place]!) === place),
  };
}

/**
 * The remaining draft fields are single words and go out as they are; only includeRevenue needs
 * renaming. Blank rows are left out, matching what validation ignores.
 */
export const bodyOf = ({ recipients, ...draft }: SettingsDraft) => ({
  ...draft,
  recipients: recipients
    .filter((row) => !isBlank(row))
    .map((row) => ({
      email: row.email.trim(),
      name: row.name.trim(),
      locale: row.locale,
      include_revenue: row.includeRevenue,
    })),
});

/** The problems by field name. Blank rows count for nothing. */
export function validateSalesReportRecipients({ enabled, recipients }: SettingsDraft): Record<string, string> {
  const problems: Record<string, string> = {};
  const seen = new Set<string>();
  for (const [place, row] of recipients.entries()) {
    // Skipping keeps the numbering: with a blank row at 0, a bad address in the next row is still
    // reported under recipients.1, where the form shows it.
    if (isBlank(row)) continue;
    const address = addressOf(row);
    const at = `recipients.${place}`;
    // A row gets at most one address problem, and of two equal addresses the later one is marked.
    if (!address) problems[`${at}.email`] = "missingEmail";
    else if (!isValidEmail(address)) problems[`${at}.email`] = "invalidEmail";
    else if (seen.has(address)) problems[`${at}.email`] = "duplicateEmail";
    if (row.name.trim().length > NAME_LIMIT) problems[`${at}.name`] = "nameTooLong";
    // An empty or invalid address is remembered too, but the earlier branches catch it before the
    // duplicate test, so it is never called a duplicate.
    seen.add(address);
  }
  const count = recipients.filter((row) => !isBlank(row)).length;
  // An empty list is fine while the emails are switched off. Twenty filled rows pass and the
  // twenty-first gives tooMany, whether switched on or off.
  if (enabled && count === 0) problems.recipients = "noRecipients";
  if (count > RECIPIENT_LIMIT) problems.recipients = "tooMany";
  return problems;
}

/**
 * Because people are matched by address, correcting somebody's address shows up as one person
 * removed and another added, not as a change.
 */
export function diffSalesReportSettings(before: SalesReportSettings, after: SalesReportSettings) {
  // Two daily schedules are the same even if their stored weekdays differ.
  const isSameSchedule =
    before.frequency === after.frequency && (after.frequency === "daily" || before.weekday === after.weekday);
  const twinOf = (person: Recipient, { recipients }: SalesReportSettings) =>
    recipients.find((other) => addressOf(other) === addressOf(person));
  const changeOf = <Value>(from: Value, to: Value) => (from === to ? null : { from, to });
  return {
    enabled: changeOf(before.enabled, after.enabled),
    schedule: isSameSchedule ? null : { from: before, to: after },
    added: after.recipients.filter((person) => !twinOf(person, before)),
    removed: before.recipients.filter((person) => !twinOf(person, after)),
    changed: after.recipients
      .map((now) => {
        // Somebody new is compared with themselves, finds no difference and so appears under added
        // alone.
        const was = twinOf(now, before) ?? now;
        return {
          email: now.email,
          nameChanged: was.name !== now.name,
          locale: changeOf(was.locale, now.locale),
          includeRevenue: changeOf(was.includeRevenue, now.includeRevenue),
        };
      })
      .filter(({ nameChanged, locale, includeRevenue }) => nameChanged || locale || includeRevenue),
  };
}

export type SaveProblem =
  | { kind: "changed"; current: SalesReportSettings | null }
  | { kind: "busy"; retryAfterSeconds: number }
  | { kind: "unavailable" | "role" | "invalid" | "failed" };

/**
 * The order matters: a conflict is recognised first, by status or by code, then a busy server, and
 * only what is left goes to the general report problems.
 */
export function classifySalesReportSaveError(failure: unknown): SaveProblem {
  const [status, code, details] = [failureStatus(failure), failureCode(failure), failureDetails(failure)];
  if (status === 409 || code === "version_conflict") {
    const copy = readRecord(details.data).sales_report_emails;
    return { kind: "changed", current: copy ? parse(SalesReportSettings, copy) : null };
  }
  if (status === 503 && code === "settings_busy") {
    const { headers } = readRecord(readRecord(failure).response);
    // The body's wait comes before the header's, and find skips anything not above zero: 0 in the
    // body and 7 in the header give 7 seconds.
    const waits = [details.retry_after, headers instanceof Headers && headers.get("retry-after")].map((wait) =>
      toNumberOr(wait),
    );
    return { kind: "busy", retryAfterSeconds: waits.find((wait) => wait > 0) ?? DEFAULT_WAIT_SECONDS };
  }
  const kind = reportProblemOf(failure)?.kind;
  // Any other kind, or none at all, becomes "failed", so callers handle a closed set.
  return { kind: kind === "unavailable" || kind === "role" || kind === "invalid" ? kind : "failed" };
}
