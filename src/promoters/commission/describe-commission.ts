// Commission in words. Call these while drawing: they write in the interface's language.
import { getI18n } from "react-i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { camelCase } from "@/kit/values/camel-case";
import { comma } from "@/kit/values/sentences";
import type { CommissionEntry, CommissionStructure } from "./commission-records";
import { ratesOf, type CommissionRate, type CommissionTerms } from "./commission-terms";

/**
 * Further ticket types are only counted, which keeps the sentence short.
 */
const SHOWN_TICKET_TYPES = 3;

/**
 * The instance is fetched on each call, so a change of language shows at the next drawing.
 */
const t = (key: string, values?: Record<string, unknown>) => getI18n().t(`promoterCommission:${key}`, { ...values });

/**
 * Intl takes only three-letter currency codes. Another code is written after a plain number: 150
 * with exponent 2 and code "POINTS" gives "1.50 POINTS".
 */
export const formatCommissionMoney = (minor: number, currency: string, exponent: number): string =>
  /^[a-z]{3}$/i.test(currency)
    ? getFormat().money(minor, currency, { digits: exponent })
    : `${(minor / 10 ** exponent).toFixed(exponent)} ${currency}`;

/**
 * "33.333" becomes 33.33%, while text that is no number is shown as it came: "abc%".
 */
export const formatCommissionPercent = (rate: string): string =>
  Number.isFinite(Number(rate)) ? getFormat().percent(Number(rate), { maximumFractionDigits: 2 }) : `${rate}%`;

/** Empty where the rate has no amount in the currency that is asked for. */
function rateText(rate: CommissionRate, currency?: string): string {
  if (rate.unit === "percent") return formatCommissionPercent(rate.rate);
  const amounts = rate.amounts.filter((one) => !currency || one.currency === currency);
  // Without a currency all amounts are joined, as in "£1.50 or €1.50".
  return getFormat().or(amounts.map((one) => formatCommissionMoney(one.amountMinor, one.currency, one.exponent)));
}

function sentenceOf(terms: CommissionTerms, currency?: string): string {
  const nothing = t("describe.nothingIn", { currency });
  // Missing means that there is no row for the currency. An amount of 0 still has a text and isn't
  // missing.
  const isMissing = (rate: CommissionRate) => !!currency && !rateText(rate, currency);
  // The second parameter is the last part of the translation key, used for amounts only.
  function plain(rate: CommissionRate, ofAmount = "perTicket") {
    const text = rateText(rate, currency);
    if (rate.unit === "percent") return t("describe.percentage", { rate: text });
    return isMissing(rate) ? nothing : t(`describe.${ofAmount}`, { amount: text });
  }

  switch (terms.kind) {
    case "none":
    case "unknown":
      return t(`describe.${terms.kind}`);
    case "tiered": {
      // One tier without the currency is enough to give up the whole sentence.
      if (ratesOf(terms).some(isMissing)) return nothing;
      const parts = terms.tiers.map(({ fromTicket: from, rate }, place, tiers) => {
        const next = tiers[place + 1];
        // Starts 1, 5, 50 give a range 1 to 4, a range 5 to 49, then "from 50". A single tier has
        // neither a next one nor a place above 0, so it takes tierFrom.
        const key = next ? "tierRange" : place ? "tierThen" : "tierFrom";
        return t(`describe.${key}`, { rate: rateText(rate, currency), from, to: next && next.fromTicket - 1 });
      });
      return parts.join(comma());
    }
    case "per_ticket_type": {
      const parts = terms.ticketTypes.slice(0, SHOWN_TICKET_TYPES).map(({ ticketTypeName, rate }) => {
        const name = ticketTypeName ?? t("describe.removedTicketType");
        const text = rateText(rate, currency);
        // Unlike tiers, a ticket type without the currency is told on its own and the others keep
        // their rates.
        const key = rate.unit === "percent" ? "Percent" : isMissing(rate) ? "Nothing" : "Amount";
        return t(`describe.ticketType${key}`, { name, rate: text, amount: text, currency });
      });
      // Five ticket types leave a count of 2; at 0 the ending is left out.
      const count = terms.ticketTypes.length - parts.length;
      return [plain(terms.base), ...parts].join("; ") + (count ? ` ${t("describe.moreTicketTypes", { count })}` : "");
    }
    default:
      // Percentage and the two flat kinds arrive here. ratesOf gives exactly one rate for each, so
      // the first is there.
      return plain(ratesOf(terms)[0]!, terms.kind === "flat_per_order" ? "perOrder" : "perTicket");
  }
}

/** One sentence. With a currency it speaks of that one only; no terms are "No commission". */
export function describeCommissionTerms(terms: CommissionTerms = { kind: "none" }, currency?: string): string {
  const text = sentenceOf(terms, currency);
  // The base plus the three named ticket types. Amounts in types that are merely counted must not
  // bring in the remark about currencies.
  const named = ratesOf(terms).slice(0, terms.kind === "per_ticket_type" ? SHOWN_TICKET_TYPES + 1 : undefined);
  // One rate must itself hold several currencies. Two ticket types with one currency each don't
  // count.
  const isSeveral = !currency && named.some((rate) => rate.unit === "amount" && rate.amounts.length > 1);
  return isSeveral ? t("describe.inOrderCurrency", { text }) : text;
}

export const structureName = ({ name, status }: CommissionStructure): string =>
  status === "archived" ? t("structures.archivedName", { name }) : name;

export function describeCommissionEntry({ kind, reason, basis, units, ticketType }: CommissionEntry): string {
  // i18next takes the first key that it finds, so a reason without a text of its own falls back to
  // "other".
  if (kind === "reversed")
    return getI18n().t([camelCase(reason), "other"].map((key) => `promoterCommission:entries.reversed.${key}`));
  if (kind !== "earned") return t("entries.adjusted");
  if (basis === "order" || !ticketType) return t("entries.tickets", { count: units });
  // With || an empty name is also told as a removed ticket type.
  return t("entries.ticketsOfType", { count: units, name: ticketType.name || t("describe.removedTicketType") });
}

/**
 * An earned entry tells its rate and, where known, the ticket positions; other kinds tell the
 * ticket count and type. A percentage without a base amount falls back to the amount per ticket or
 * order.
 */
export function describeCommissionEntryDetail(entry: CommissionEntry): string {
  const { kind, basis, rate, baseMinor, units, positions, ticketType } = entry;
  const money = (minor: number) => formatCommissionMoney(minor, entry.currency, entry.exponent);
  const parts =
    kind === "earned"
      ? [
          rate?.unit === "percent" && baseMinor !== null
            ? t("entries.percentOf", { rate: formatCommissionPercent(rate.rate), amount: money(baseMinor) })
            : t(basis === "order" ? "describe.perOrder" : "describe.perTicket", {
                amount: money(entry.unitAmountMinor),
              }),
          positions && t(positions.from === positions.to ? "entries.position" : "entries.positions", positions),
        ]
      : [units > 0 && t("entries.tickets", { count: units }), ticketType?.name];
  // Conditions that failed left false, null or undefined in the list; these go before joining, so
  // no stray separators appear.
  return parts.filter(Boolean).join(" · ");
}

export const formatCommissionDate = (time: string | null): string => getFormat().day(time, { fallback: "" });

export const formatCommissionEntryAmount = ({ amountMinor, currency, exponent }: CommissionEntry): string =>
  formatCommissionMoney(amountMinor, currency, exponent);
