// Changes to what has been agreed.
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import type { VenueOffer } from "../work/records";
import { hasGuarantee, hasPercent, lastDayAfterMove } from "./offer-form";

/** The guarantee as it is typed, all other figures with a point. */
export interface TermsValues {
  /**
   * Checked only when the kind of deal has a guarantee, so for other deals whatever stands here is
   * ignored.
   */
  currency: string;
  guarantee: string;
  percent: string;
  showDate: string;
  setLength: string;
  depositPercent: string;
}

/** The fields that change, or the name of the first one that can't be taken. */
export function offerTermsChanges(offer: VenueOffer, values: TermsValues, locale?: string) {
  // Holds just what differs from the offer, under the names that the body of the request uses.
  const changes: Record<string, unknown> = {};
  const change = (name: string, before: unknown, after: unknown) => {
    if (before !== after) changes[name] = after;
  };

  if (hasGuarantee(offer.dealKind)) {
    const currency = values.currency.trim().toUpperCase();
    // Checks the shape alone, after trimming and raising to capitals: " eur " passes as EUR,
    // "EURO" doesn't.
    if (!/^[A-Z]{3}$/.test(currency)) return "currency";
    // An empty field means no guarantee and gives null. The parser's null for unreadable text
    // looks the same, so the next line asks again whether something was typed.
    const guarantee = values.guarantee.trim() ? parseAmountToMinor(values.guarantee, currency, locale) : null;
    if (values.guarantee.trim() && guarantee === null) return "amount";
    change("guarantee_cents", offer.guaranteeCents, guarantee);
    // A new currency takes the guarantee along even where the figure stays: 300000 from GBP to EUR
    // sends both.
    if (currency !== offer.currency) Object.assign(changes, { currency, guarantee_cents: guarantee });
  }
  if (hasPercent(offer.dealKind) && values.percent.trim()) {
    const percent = Number(values.percent);
    // Written as a negation so that NaN, which "abc" gives, is refused too.
    if (!(percent >= 0 && percent <= 100)) return "percent";
    change("backend_percent", offer.backendPercent, percent);
  }
  if (values.showDate) {
    change("show_date", offer.showDate, values.showDate);
    change("show_end_date", offer.showEndDate, lastDayAfterMove(offer.showEndDate, offer.showDate, values.showDate));
  }
  if (values.setLength.trim()) {
    const minutes = Number(values.setLength);
    if (!Number.isInteger(minutes) || minutes <= 0) return "setLength";
    change("set_length_minutes", offer.setLengthMinutes, minutes);
  }
  if (values.depositPercent.trim()) {
    const percent = Number(values.depositPercent);
    if (!(percent > 0 && percent <= 100)) return "depositPercent";
    change("deposit_percent", offer.depositPercent, percent);
  }
  return changes;
}
