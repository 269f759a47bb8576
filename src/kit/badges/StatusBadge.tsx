import { useTranslation } from "react-i18next";
import { camelCase } from "../values/camel-case";
import { capitalised } from "../values/capitalised";
import { Badge, type BadgeProps, type BadgeVariant } from "./Badge";

/** What each colour says, and the words that have it everywhere. Any other word is grey: a draft, an end, what was called off. */
const WORDS: Partial<Record<BadgeVariant, string>> = {
  /** It is as it should be. */
  success: `accepted active approved arrived available cleared completed confirmed connected delivered deployed done
    issued live on_sale ok paid published ready resolved running sent settled signed valid verified`,
  /** It is on its way, and nobody need do anything. */
  orin: "booked checked_in expected in_payment in_progress invited invoiced new planned scheduled upcoming",
  /** It waits for somebody. */
  pending: `applied cooling_down creating degraded delayed deploying frozen in_review incomplete on_hold open partial paused
    pending postponed preparing processing queued requested reserved sending sold_out unconfirmed unpublished waiting`,
  /** It went wrong, and somebody has to look. */
  danger: `blocked error failed failing late lost missing not_paid overdue refunded refused rejected returned stolen
    suspended uncollectible`,
};

const VARIANTS = new Map(
  Object.entries(WORDS).flatMap(([variant, words]) =>
    words.split(/\s+/).map((word): [string, BadgeVariant] => [word, variant as BadgeVariant]),
  ),
);

/** Servers write the same word as "on_hold", "ON_HOLD", "onHold" or "on hold". */
const wordOf = (status: string): string =>
  status
    .trim()
    .replaceAll(/([a-z\d])([A-Z])/g, "$1_$2")
    .replaceAll(/[\s-]+/g, "_")
    .toLowerCase();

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
