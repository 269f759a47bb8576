/*
 * Builds the badges for an event's lifecycle, its payout and a payee's status. One factory takes a
 * text prefix, a table of colours and a fallback state, and returns a component that turns a state
 * into a coloured, translated label. The payout badge first passes the payout and the current time
 * through `shownPayoutState`, so an expected payout can show as late.
 */
import { useTranslation } from "react-i18next";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { useNow } from "@/kit/status/useNow";
import type { BankingEvent } from "../../events/banking-event";
import { shownPayoutState } from "./event-money";

/** A badge for the states that have a text below `texts`; any other state shows as `other`. */
const badgeOf = (texts: string, variants: Record<string, BadgeVariant>, other: string) =>
  function StateBadge({ state }: { state: string }) {
    const { t } = useTranslation("vault");
    // Own keys only, so a state such as `constructor` takes the fallback instead of an inherited
    // property.
    const known = Object.hasOwn(variants, state) ? state : other;
    // `toCome` and `unknown` have no colour of their own and end up silver here.
    return <Badge variant={variants[known] ?? "silver"} text={t(`${texts}.${known}`)} />;
  };

export const LifecycleBadge = badgeOf(
  "lifecycle",
  { on_sale: "success", ended: "silver", cancelled: "danger", upcoming: "orin" },
  "upcoming",
);

const PayoutStateBadge = badgeOf(
  "payout",
  {
    direct: "success",
    not_applicable: "silver",
    paid_in_advance: "success",
    expected: "orin",
    paid: "success",
    on_hold: "pending",
    late: "danger",
  },
  "toCome",
);

export const PayoutBadge = ({ payout }: BankingEvent) => (
  <PayoutStateBadge state={shownPayoutState(payout, useNow(60_000))} />
);

export const PayeeStatusBadge = badgeOf(
  "payees.status",
  {
    open: "pending",
    in_payment: "orin",
    paid: "success",
    paid_elsewhere: "success",
    payment_failed: "danger",
    removed: "silver",
  },
  "unknown",
);
