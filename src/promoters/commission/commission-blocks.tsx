/*
 * Shows commission data for reading: the terms in words, the sums per currency, the tickets that
 * earned nothing and the history of changes. The blocks take parsed records as props and load
 * nothing themselves. Money arrives in minor units and becomes text only here, through
 * `formatCommissionMoney` with the currency and, for totals, its exponent. `isMine` switches the
 * wording for a promoter who reads about their own commission. When there is nothing to show, a
 * block gives a text, a dash or nothing at all, so callers needn't check first.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Callout } from "@/kit/status/Callout";
import { camelCase } from "@/kit/values/camel-case";
import { titled } from "@/kit/values/sentences";
import type { CommissionHistoryEntry, CommissionTotals, NotEarned } from "./commission-records";
import type { CommissionTerms, CurrencyOption } from "./commission-terms";
import { describeCommissionTerms, formatCommissionMoney } from "./describe-commission";

/**
 * `terms` must be passed but may be undefined, and is then handed on as such to
 * `describeCommissionTerms`. The two currency lists default to empty, which leaves only the
 * description.
 */
interface TermsSummaryProps {
  terms: CommissionTerms | undefined;
  currencies?: CurrencyOption[];
  uncoveredCurrencies?: string[];
  currency?: string;
  /** Read by the promoter, who can't change it. */
  isMine?: boolean;
}

export function CommissionTermsSummary({
  terms,
  currencies = [],
  uncoveredCurrencies = [],
  currency,
  isMine,
}: TermsSummaryProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "currency" });
  const { and } = useFormat();
  // The warning takes precedence: with at least one uncovered currency the callout appears and the
  // note on covered currencies doesn't. The count is also passed to the translation, so its
  // wording can follow the number.
  const count = uncoveredCurrencies.length;
  return (
    <div className="tw:flex tw:flex-col tw:gap-1">
      <p>{describeCommissionTerms(terms, currency)}</p>
      {count > 0 && (
        <Callout iconName="warning">
          {t(isMine ? "uncoveredMine" : "uncoveredNote", { count, currencies: and(uncoveredCurrencies) })}
        </Callout>
      )}
      {!count && currencies.length > 0 && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("coveredNote", { currencies: and(currencies.map(({ code }) => code)) })}
        </p>
      )}
    </div>
  );
}

/**
 * Sums in different currencies can't be added, so each gets its own section. The currency code is
 * the React key, which means that the list must hold a currency only once.
 */
export function CommissionTotalsBlock({ totals, emptyText }: { totals: CommissionTotals[]; emptyText: string }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "totals" });
  const format = useFormat();
  if (!totals.length) return <p className="tw:text-ink-soft">{emptyText}</p>;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {totals.map(({ currency, exponent, ...sums }) => {
        // Bound to this section's currency and exponent: 1150 is 11.50 with exponent 2, but 1150
        // whole units with exponent 0. `reversedMinor` is a sum that the balance subtracts, so it
        // is negated below to read as a deduction: with 900 earned, 200 reversed and 50 adjusted,
        // the row shows −200 and a balance of 750. An adjustment of zero is left out.
        const money = (minor: number) => formatCommissionMoney(minor, currency, exponent);
        return (
          <section
            key={currency}
            aria-label={t("inCurrency", { currency })}
            className="tw:rounded-card tw:bg-sunken tw:p-4"
          >
            <DefinitionList className="tw:grid-cols-[repeat(auto-fit,minmax(88px,1fr))] tw:tabular-nums">
              <DefinitionItem label={t("balance")}>
                <strong className="tw:font-semibold">{money(sums.balanceMinor)}</strong>
              </DefinitionItem>
              <DefinitionItem label={t("earned")}>{money(sums.earnedMinor)}</DefinitionItem>
              <DefinitionItem label={t("reversed")}>{money(-sums.reversedMinor)}</DefinitionItem>
              {sums.adjustedMinor !== 0 && (
                <DefinitionItem label={t("adjusted")}>{money(sums.adjustedMinor)}</DefinitionItem>
              )}
              <DefinitionItem label={t("tickets")}>{format.number(sums.tickets)}</DefinitionItem>
              <DefinitionItem label={t("orders")}>{format.number(sums.orders)}</DefinitionItem>
            </DefinitionList>
          </section>
        );
      })}
    </div>
  );
}

/** A table cell: the balance in each currency. */
export const CommissionBalances = ({ totals }: { totals: CommissionTotals[] }) => (
  <span className="tw:tabular-nums">
    {totals.map((one) => formatCommissionMoney(one.balanceMinor, one.currency, one.exponent)).join(" · ") || "—"}
  </span>
);

/**
 * Sets the order of the list as well as its contents. A reason added to `NotEarned` isn't
 * displayed until it is named here and has a text under `notEarned`.
 */
const REASONS = ["ownOrder", "currencyNotCovered", "uncoveredTickets", "noTerms", "notAvailable"] as const;

export function CommissionNotEarnedList({ notEarned, isMine = false }: { notEarned: NotEarned; isMine?: boolean }) {
  const { t } = useTranslation("promoterCommission");
  // Reasons with a count of zero drop out, and when none is left the heading disappears with them.
  const reasons = REASONS.filter((reason) => notEarned[reason] > 0);
  if (!reasons.length) return null;
  // Only the line on own orders depends on who reads it, and it is joined with a separate
  // explanation. It is built even for a count of zero, but then no list item uses it.
  const own = t(isMine ? "notEarned.myOwnOrder" : "notEarned.ownOrder", { count: notEarned.ownOrder });
  return (
    <section aria-labelledby="commission-not-earned">
      <h3 id="commission-not-earned" className="tw:mb-2 tw:text-base tw:font-semibold">
        {t("drawer.notEarned")}
      </h3>
      <ul className="tw:list-disc tw:pl-5 tw:text-ink-soft">
        {reasons.map((reason) => (
          <li key={reason}>
            {reason === "ownOrder"
              ? titled(own, t("notEarned.ownOrderReason"))
              : t(`notEarned.${reason}`, { count: notEarned[reason] })}
          </li>
        ))}
      </ul>
    </section>
  );
}

/**
 * Without `emptyText`, an empty history renders an empty paragraph, which the `empty:hidden` class
 * keeps out of sight.
 */
interface HistoryListProps {
  history: CommissionHistoryEntry[];
  emptyText?: string;
  showScope?: boolean;
}

/**
 * Entries appear in the order given, with no sorting, and are keyed by place because they carry no
 * id. An `effectiveFrom` of up to ten characters is a plain YYYY-MM-DD day; anything longer has a
 * time and is formatted as a moment.
 */
export function CommissionHistoryList({ history, emptyText, showScope = false }: HistoryListProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "history" });
  const format = useFormat();
  if (!history.length) return <p className="tw:text-ink-soft tw:empty:hidden">{emptyText}</p>;
  return (
    <Timeline>
      {history.map(({ scope, effectiveFrom, mode, structureName, actorKind, createdBy }, place) => {
        // A scope that starts with "event" gets the event text and any other scope the brand text.
        // An empty scope gives a falsy value, which the filter on `meta` removes together with its
        // separator.
        const where = showScope && scope && t(scope.startsWith("event") ? "scopeEvent" : "scopeBrand");
        // A person whose name isn't known gets no "by" text, as it would have a gap in it. The
        // other kinds of actor are worded by their kind and need no name.
        const who = (actorKind !== "person" || createdBy?.name) && t(`by.${actorKind}`, { name: createdBy?.name });
        return (
          <TimelineItem
            key={place}
            spacing="compact"
            title={t(`modes.${camelCase(mode)}`, { name: structureName })}
            timestamp={(effectiveFrom.length > 10 ? format.moment : format.day)(effectiveFrom, { fallback: "" })}
            meta={[where, who].filter(Boolean).join(" · ")}
          />
        );
      })}
    </Timeline>
  );
}
