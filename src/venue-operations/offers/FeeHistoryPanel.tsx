/*
 * Shows past bookings of a performer, a suggested fee with its reasons, and the last offer for
 * reuse. The query from the form is delayed and checked in FeeHistoryPanel, loaded in PastFees and
 * drawn by FeeAnswer. Choices go back to the form through the two callbacks, and nothing is saved
 * here. An explanation is requested only after the user presses for it.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { toFiniteNumber, toNumberOr } from "@/kernel/api/loose-values";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { cn } from "@/kit/cn";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { Stack } from "@/kit/layout/Stack";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import type { FeeReason, VenueOffer } from "../work/records";
import { useVenueWork } from "../work/venue-work";
import { feeHistoryQuery, type FeeHistory, type FeeQuery } from "./offers";

/** One reason behind a suggested fee, with its money in the offer's currency. */
function feeReasonText(
  { code, params }: FeeReason,
  currency: string,
  t: TFunction<"venueOps", "fees">,
  format: Format,
): string {
  // The params are loosely typed, so each one is converted by name on its way into the text. Money
  // and plain figures differ only in the formatter.
  const money = (name: string) => format.money(toFiniteNumber(params[name]), currency);
  const figure = (name: string) => format.number(toFiniteNumber(params[name]));
  // Used as a number by the translations, which may choose their plural by it.
  const count = toNumberOr(params.count);
  // Each code names the params that it reads; a new code needs its own case here as well as a
  // text.
  switch (code) {
    case "performer_history":
      return t("reasons.performer_history", { count, median: money("median_cents"), latest: money("latest_cents") });
    case "capacity_adjusted":
      return t("reasons.capacity_adjusted", {
        from: figure("past_capacity"),
        to: figure("capacity"),
        percent: figure("percent_change"),
      });
    case "similar_shows":
      return t("reasons.similar_shows", { count, median: money("median_cents") });
    case "break_even_tickets":
      return t("reasons.break_even_tickets", { tickets: figure("tickets"), capacity: figure("capacity") });
    case "high_share_of_gross":
      return t("reasons.high_share_of_gross", { percent: figure("percent"), gross: money("gross_cents") });
    // A code that isn't listed above also ends here, so an unknown reason still gives a readable
    // sentence.
    default:
      return t("reasons.too_little_history");
  }
}

interface FeeHistoryPanelProps {
  /**
   * Undefined as long as the form can't ask yet; the panel then stays away.
   */
  query?: FeeQuery;
  /**
   * Gets whole cents, in the currency that the form is using.
   */
  onUseGuarantee: (cents: number) => void;
  onReuse: (offer: VenueOffer) => void;
}

/** What the brand has paid a performer before, and what that suggests. */
export function FeeHistoryPanel({ query, ...does }: FeeHistoryPanelProps) {
  // Waits for 300 ms without a change, so typing a name doesn't send a request for each letter.
  const asked = useDebouncedValue(query, 300);
  // Both the current and the delayed name need two letters after trimming; "A " counts as one. The
  // current name makes the panel vanish at once when the field is cleared, and the delayed one
  // keeps a name that is too short from being asked about.
  if (!asked || (query?.performer.trim().length ?? 0) < 2 || asked.performer.trim().length < 2) return null;
  // The key starts afresh for another performer, so neither the wish for an explanation nor the
  // former performer's figures carry over. Case and outer spaces don't count as another performer,
  // and a changed price or space keeps the state.
  return <PastFees key={asked.performer.trim().toLowerCase()} query={asked} {...does} />;
}

function PastFees({ query, ...does }: FeeHistoryPanelProps & { query: FeeQuery }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "fees" });
  const { locale } = useFormat();
  const { brandId } = useVenueWork();
  // Part of the query: the first answer comes without an explanation, and turning this on asks
  // again with it.
  const [explains, setExplains] = useState(false);
  // Earlier figures stay visible while a changed query loads, instead of giving way to the loading
  // bar.
  const { data, isError, isFetching, refetch } = useQuery({
    ...feeHistoryQuery(brandId, query, explains, locale),
    placeholderData: keepPreviousData,
  });
  // The first press turns the flag on, which alone changes the query. Once it is on, setting it
  // again would do nothing, so a further press has to refetch.
  const explain = () => (explains ? void refetch() : setExplains(true));
  // Only for the very first load; after a failure the card appears, with the notice and a button
  // for trying again.
  if (!data && !isError) return <LoadingBar />;
  // Figures and the failure notice can show together, when a later request fails but earlier data
  // is still there. The button goes once there is an explanation and comes back after an error. It
  // spins only for a fetch that follows a press or an error, not for one caused by a changed
  // field.
  return (
    <Card title={t("title", { performer: query.performer.trim() })}>
      <Stack>
        {data && <FeeAnswer fees={data} query={query} {...does} />}
        {isError && <Callout iconName="warning">{t("unavailable")}</Callout>}
        {(isError || !data?.explanation) && (
          <Button
            variant="tertiary"
            size="sm"
            fitContent
            isLoading={isFetching && (explains || isError)}
            onClick={explain}
          >
            {t("explain")}
          </Button>
        )}
      </Stack>
    </Card>
  );
}

/**
 * Each booking's fee is in its own currency. A ticketsSold of null means that no figure is known
 * and gives the plain booking text, whereas 0 is shown as a count.
 */
function FeeAnswer({
  fees,
  query,
  onUseGuarantee,
  onReuse,
}: FeeHistoryPanelProps & { fees: FeeHistory; query: FeeQuery }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "fees" });
  const format = useFormat();
  const { bookings, suggestion, reasons, lastOffer, explanation } = fees;
  // Without an earlier offer there is nothing to compare, and the reuse button is left out too.
  const differs = lastOffer ? differencesFrom(lastOffer, query) : [];
  // The middle of the suggestion is offered only if its currency is the form's, as the amount is
  // passed on without conversion. It is rounded to whole cents: 100000 and 150001 give 125000.5,
  // so 125001. A confidence without a text of its own falls back to "confidence.none", since t
  // tries the keys in order.
  return (
    <>
      {bookings.length ? (
        <RecordList>
          {bookings.map(({ id, showDate, venueName, ticketsSold, feeCents, currency, isAgreed }) => (
            <RecordRow
              key={id}
              title={venueName || t("noVenue")}
              notes={[
                format.day(showDate, { fallback: "" }),
                ticketsSold === null ? t("booking") : t("ticketsSold", { count: ticketsSold }),
                !isAgreed && t("contextOnly"),
              ]}
            >
              <span className={cn("tw:tabular-nums", isAgreed && "tw:text-ink")}>
                {format.money(feeCents, currency)}
              </span>
            </RecordRow>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("noHistory")}</p>
      )}
      {suggestion && (
        <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
          <p className="tw:font-medium">
            {t("suggested", {
              low: format.money(suggestion.lowCents, suggestion.currency),
              high: format.money(suggestion.highCents, suggestion.currency),
            })}
          </p>
          <Badge text={t([`confidence.${suggestion.confidence}`, "confidence.none"])} variant="orin" />
          {suggestion.currency === query.currency && (
            <Button
              variant="tertiary"
              size="sm"
              onClick={() => onUseGuarantee(Math.round((suggestion.lowCents + suggestion.highCents) / 2))}
            >
              {t("useMiddle")}
            </Button>
          )}
        </div>
      )}
      {reasons.length > 0 && (
        <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5 tw:text-sm tw:text-ink-soft">
          {reasons.map((reason) => (
            <li key={reason.code}>{feeReasonText(reason, query.currency, t, format)}</li>
          ))}
        </ul>
      )}
      {explanation && <p className="tw:text-sm">{explanation}</p>}
      {lastOffer && (
        <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
          <Button variant="tertiary" size="sm" onClick={() => onReuse(lastOffer)}>
            {t("reuse", { date: format.day(lastOffer.showDate) })}
          </Button>
          {differs.length > 0 && (
            <p className="tw:text-sm tw:text-ink-soft">
              {t("reuseChanges", { fields: format.and(differs.map((name) => t(`differences.${name}`))) })}
            </p>
          )}
        </div>
      )}
    </>
  );
}

/** What the offer in the form says otherwise than the last one did. */
function differencesFrom(last: VenueOffer, { spaceId, capacity, currency, ticketPriceCents }: FeeQuery) {
  // Each pair is the last offer's value and then the form's. The names double as translation keys
  // under differences, so a new pair needs a text there.
  const pairs = {
    space: [last.spaceId, spaceId],
    capacity: [last.capacity, capacity],
    currency: [last.currency, currency],
    ticketPrice: [last.ticketPriceCents, ticketPriceCents],
  };
  return (Object.keys(pairs) as (keyof typeof pairs)[]).filter((name) => {
    const [before, now] = pairs[name];
    // Both sides must have a value, so something blank, null or zero isn't called a difference: a
    // capacity of 500 against 800 is listed, 500 against null is not.
    return before && now && before !== now;
  });
}
