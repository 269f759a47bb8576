import { useTranslation } from "react-i18next";
import { camelCase } from "../values/camel-case";
import { capitalised } from "../values/capitalised";
import { wordOf } from "../values/word-of";
import { Badge, type BadgeProps, type BadgeVariant } from "./Badge";

/** What each colour says, and the words that have it everywhere. Any other word is grey: a draft, an end, what was called off. */
const WORDS: Partial<Record<BadgeVariant, string>> = {
  /** It is as it should be. */
  success: `accepted active answered approved arrived available bought checked cleared completed confirmed
    connected contracted delivered deployed done fulfilled fully_signed good handed_over in_place issued live
    matched matches mitigated ok on_sale on_site paid published purchased ready resolved running sent settled
    signed signed_off succeeded today valid verified`,
  /** It is on its way, and nobody need do anything. */
  orin: `assigned booked booking checked_in clicked copying drafted en_route expected filled handed_out
    in_payment in_progress invited invoiced new on_shift ordered planned queried reading recording registered
    scheduled shortlisted upcoming writing`,
  /** It waits for somebody. */
  pending: `applied cancellation_requested cancelling challenged cooling_down countered counterparty_signed
    creating degraded delayed deploying due_soon expiring_soon frozen held holding in_approval in_review
    incomplete needed not_checked offered on_hold open part_paid partial paused pending postponed preparing
    processing processing_container queued quote_received raised ready_for_signoff received replied requested
    reserved responding sending setting_up short sold_out standby submitted uncertain unclear unconfirmed unpaid
    unpublished waiting waitlisted`,
  /** It went wrong, and somebody has to look. */
  danger: `action_required approval_blocked approval_rejected blocked damaged differs disconnected error failed
    failing late lost missing no_show not_arrived not_paid overdue refunded refused rejected reported returned
    sent_back stolen suspended uncollectible`,
};

const VARIANTS = new Map(
  Object.entries(WORDS).flatMap(([variant, words]) =>
    words.split(/\s+/).map((word): [string, BadgeVariant] => [word, variant as BadgeVariant]),
  ),
);

export type StatusLooks = Partial<Record<string, BadgeVariant>>;

/** The colour of a state, for what isn't a `StatusBadge`. `exceptions` are words that mean something else here. */
export function statusVariant(status: string, exceptions: StatusLooks = {}): BadgeVariant {
  const word = wordOf(status);
  const own = Object.entries(exceptions).find(([name]) => wordOf(name) === word);
  return own?.[1] ?? (/^(awaiting|needs|pending)_/.test(word) ? "pending" : VARIANTS.get(word)) ?? "silver";
}

interface StatusBadgeProps extends Omit<BadgeProps, "text" | "variant"> {
  status: string;
  /** Where the states' texts stand, as in "tickets:statuses". A state without one shows as `other` or `unknown` there. */
  texts?: string;
  /** In place of a text from there. */
  text?: BadgeProps["text"];
  exceptions?: StatusLooks;
}

/** The state of a record, in the colour that the word has everywhere. */
export function StatusBadge({ status, texts, text, exceptions, ...badge }: StatusBadgeProps) {
  const { t, i18n } = useTranslation();
  const word = wordOf(status);
  const names = [status, word, camelCase(word), "other", "unknown"].filter(Boolean);
  const key = texts && names.map((name) => `${texts}.${name}`).find((each) => i18n.exists(each));
  const shown = text ?? (key ? t(key) : capitalised(word.replaceAll("_", " ")) || "—");
  return <Badge {...badge} variant={statusVariant(status, exceptions)} text={shown} />;
}
