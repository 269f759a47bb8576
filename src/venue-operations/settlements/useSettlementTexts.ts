/*
 * Turns settlements and their lines into words for the screen and for print. The server's
 * calculation code picks a translation and its params fill in the figures; `plainText` joins these
 * explanations with the deal summary, the grouped lines and the totals into one text. Words come
 * from two translation namespaces, `venueOps` and `eventCosts`, depending on the code or source.
 * Agreed offers are loaded only when an event id is passed, and add nothing but the bonuses.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { toFiniteNumber, toNumberOr } from "@/kernel/api/loose-values";
import { useFormat } from "@/kernel/format/useFormat";
import { labelled } from "@/kit/values/labelled";
import { noted, sentences } from "@/kit/values/sentences";
import { useDealText } from "../offers/deal-text";
import { agreedOffersQuery } from "../offers/offers";
import type { SettlementLine, VenueSettlement } from "../work/records";
import { useVenueWork } from "../work/venue-work";
import { lineGroups } from "./settlements";

/**
 * Each code here needs a text under `settlements.calc` in `venueOps`, since the code itself is the
 * last part of the key. A code that is neither here nor in `ACT_CODES` is left without an
 * explanation.
 */
const OWN_CODES = [
  "deal_flat",
  "deal_versus",
  "deal_plus",
  "deal_percentage",
  "deal_other",
  "ticket_income",
  "ticket_tax",
  "budget_actual",
  "buyout",
  "source_removed",
  "reversal",
  "currency_correction",
] as const;

/** Those whose words stand with an act's costs. */
const ACT_CODES = {
  agency_fee_amount: "agencyAmount",
  agency_fee_percent: "agencyPercent",
  act_cost: "actCost",
  budget_actual_on_act: "budgetOnAct",
} as const;

/** Where lines are explained, the event's offers say which bonuses were agreed: no fee was worked out with them. */
export function useSettlementTexts(eventId?: string | null) {
  const { t } = useTranslation("venueOps");
  const { t: sayCost } = useTranslation("eventCosts", { keyPrefix: "settlement" });
  const { money, number } = useFormat();
  const dealText = useDealText();
  const { brandId } = useVenueWork();
  // Without an event id the query is disabled, so `offers` stays undefined and explanations come
  // without bonuses. The "" only satisfies the parameter's type.
  const { data: offers } = useQuery({ ...agreedOffersQuery(brandId, eventId ?? ""), enabled: !!eventId });

  /** How a line's amount was worked out; "" where nobody has said it. */
  function explanation({ label, calculation, currency }: SettlementLine): string {
    if (!calculation) return "";
    const { code, params } = calculation;
    // Params are loosely typed, so each figure is read through `toFiniteNumber`. It is formatted
    // in the line's own currency, as one settlement may hold several.
    const amount = (name: string) => money(toFiniteNumber(params[name]), currency);
    // All values are prepared whatever the code is; a translation picks out those it names and
    // ignores the rest.
    const values = {
      guarantee: amount("guarantee_cents"),
      percent: number(toFiniteNumber(params.percent)),
      basis: typeof params.basis === "string" ? t(`offers.basisInText.${params.basis}`) : "",
      basisAmount: amount("basis_cents"),
      above: amount("above_guarantee_cents"),
      share: amount("share_cents"),
      fee: amount("fee_cents"),
      count: toNumberOr(params.tickets),
    };
    // `find` returns the code typed as one of `OWN_CODES`, which keeps the translation key below
    // typed; `includes` would only give a boolean.
    const own = OWN_CODES.find((each) => each === code);
    // Once the fee was raised, it may have them in it.
    const deal = offers?.find(
      ({ performerName, guaranteeCents }) =>
        performerName === label && (guaranteeCents ?? 0) === toFiniteNumber(params.guarantee_cents),
    );
    // An offer matches only if its performer is the line's label and its guarantee equals the one
    // in the calculation, a missing guarantee on the offer counting as 0. If a line was worked out
    // with 100000 cents and the offer now says 120000, nothing matches and no bonuses are
    // mentioned.
    const bonuses = code.startsWith("deal_") && labelled(deal?.bonuses && t("offers.form.bonuses"), deal?.bonuses);
    if (own) return sentences(t(`settlements.calc.${own}`, values), bonuses);
    return code in ACT_CODES ? sayCost(`calc.${ACT_CODES[code as keyof typeof ACT_CODES]}`, values) : "";
  }

  /** The deal in one line, as its fee was worked out; the server's words where no line tells all of it. */
  function dealSummary({ offer, performerName, lines }: VenueSettlement): string {
    // The lookahead leaves out `deal_other`: `deal_versus` and `deal_flat` match, `deal_other`
    // doesn't. The first matching line under the performer's name is taken.
    const fee = lines.find(
      ({ label, calculation }) => label === performerName && /^deal_(?!other)/.test(calculation?.code ?? ""),
    );
    if (!offer || !fee?.calculation) return offer?.dealSummary ?? "";
    const { code, params } = fee.calculation;
    // The code without its prefix is the kind of deal, so `deal_versus` becomes `versus`. The
    // figures come from the fee's calculation, not from the offer, so the summary agrees with the
    // amount on the line.
    return dealText({
      dealKind: code.replace("deal_", ""),
      guaranteeCents: toFiniteNumber(params.guarantee_cents),
      currency: fee.currency,
      backendPercent: toFiniteNumber(params.percent),
      backendBasis: typeof params.basis === "string" ? params.basis : "",
    });
  }

  // Given an array, i18next takes the first key that has a text, so a source without words of its
  // own reads as a manual one.
  const sourceText = ({ source }: SettlementLine): string =>
    source === "act_costs" ? sayCost("source") : t([`settlements.sources.${source}`, "settlements.sources.manual"]);

  const titleOf = ({ eventName, versionNo }: VenueSettlement): string =>
    t("settlements.printTitle", { event: eventName, version: versionNo });

  /** What is printed below the title. */
  function plainText(settlement: VenueSettlement): string {
    const { performerName, lines, totals } = settlement;
    // Label and amount are separated by a tab, and the explanation follows on an indented line of
    // its own. An empty explanation makes the `&&` yield "", so no blank line is left behind.
    const written = (line: SettlementLine) => {
      const why = explanation(line);
      return `${line.label}\t${money(line.amountCents, line.currency)}${why && `\n  ${why}`}`;
    };
    // An empty string in this array becomes a blank line, which sets off each group and the
    // results. `lineGroups` drops kinds without lines, so no heading stands alone. Results are
    // listed by currency and never added up.
    return [
      performerName,
      dealSummary(settlement),
      ...lineGroups(lines).flatMap((group) => [
        "",
        t(`settlements.kinds.${group.kind}.group`).toLocaleUpperCase(),
        ...group.lines.map(written),
      ]),
      "",
      ...Object.entries(totals).map(([currency, { resultCents }]) =>
        labelled(noted(t("settlements.totals.result"), currency), money(resultCents, currency)),
      ),
    ].join("\n");
  }

  return { t, money, explanation, dealSummary, sourceText, titleOf, plainText };
}
