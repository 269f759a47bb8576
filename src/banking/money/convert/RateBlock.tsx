/*
 * Shows the rate for a draft, or the reason why there is none. `body` decides in a fixed order: a
 * problem in the draft, waiting, a failure with a button to try again, and last the quote with its
 * countdown. It keeps no state, since the quote, the error, the seconds left and the renewal all
 * come from `held`.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import type { FxQuoteRequest } from "../exchange";
import { failureText } from "../failure-text";
import { problemOf } from "./conversion";
import type { HeldQuote } from "./useHeldQuote";

/**
 * 125 seconds give "2:05". Minutes do not roll over into hours, so 3600 gives "60:00".
 */
const asClock = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

export function RateBlock({ draft, held }: { draft: FxQuoteRequest; held: HeldQuote }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "convert.quote" });
  const { t: money } = useTranslation("vaultMoney");
  const format = useFormat();
  const { quote, error, secondsLeft } = held;
  const problem = problemOf(draft);
  // A null rate is put into words, so that it can't be read as a rate of zero.
  const rateText = (rate: number | null) =>
    rate === null
      ? t("notGiven")
      : t("rateValue", {
          from: draft.sellCurrency,
          to: draft.buyCurrency,
          rate: format.number(rate, { maximumSignificantDigits: 6 }),
        });

  function body() {
    // The problem goes first, so that a quote left from an earlier draft isn't shown against one
    // that can't be priced. Just "invalidAmount" is red, as the other problems are choices still
    // to be made or changed.
    if (problem || (!quote && !error))
      return (
        <output className={problem === "invalidAmount" ? "tw:text-danger" : "tw:text-ink-soft"}>
          {problem ? money(`convert.problem.${problem}`) : t("loading")}
        </output>
      );
    // An error hides the quote even if there still is one. Past this point `quote` is certain to
    // be set.
    if (error || !quote)
      return (
        <Callout role="alert" iconName="error-circle">
          {failureText(error, {
            CURRENCY_PAIR_UNSUPPORTED: t("errorUnavailable"),
            400: t("errorCheckAmount"),
            422: t("errorCheckAmount"),
          }) ?? t("errorLoad")}
          <Button variant="tertiary" size="xs" isLoading={held.isLoading} onClick={held.renew}>
            {money("common.tryAgain")}
          </Button>
        </Callout>
      );
    // Null seconds mean that there is no countdown to show, while 0 says that the rate has
    // expired. The rate itself stays visible in both cases.
    return (
      <>
        {secondsLeft !== null && (
          <p role="timer" className="tw:text-ink-soft tw:tabular-nums">
            {secondsLeft ? t("lockedFor", { time: asClock(secondsLeft) }) : t("expired")}
          </p>
        )}
        <DefinitionList layout="rows">
          <DefinitionItem label={t("rate")}>{rateText(quote.rate)}</DefinitionItem>
          <DefinitionItem label={t("midRate")}>{rateText(quote.midRate)}</DefinitionItem>
          <DefinitionItem label={t("fee")}>
            {quote.feePercent === null ? t("notGiven") : t("feeValue", { percent: format.number(quote.feePercent) })}
          </DefinitionItem>
          <DefinitionItem label={t("arrives")}>
            {format.venueDay(quote.settlesOn, { fallback: t("notGiven") })}
          </DefinitionItem>
        </DefinitionList>
        <p className="tw:text-xs tw:text-ink-soft">{t("explained")}</p>
      </>
    );
  }

  return (
    <section
      aria-label={t("title")}
      data-walkthrough="vault-convert-rate"
      className="tw:flex tw:flex-col tw:gap-2 tw:rounded-control tw:border tw:border-line tw:p-3.5 tw:text-sm"
    >
      <h3 className="tw:text-sm tw:font-semibold">{t("title")}</h3>
      {body()}
    </section>
  );
}
