/*
 * Turns vendors, deals, reviews and service areas into the texts, badges and rows that the
 * marketplace shows. `useVendorTexts` returns functions that make plain strings in the user's
 * language, while the row and badge components take a whole record and leave out what is empty in
 * it. Callers map their records to rows and pass them to `Rows`. Nothing here loads or changes
 * data. All labels come from the "marketplace" catalogue, so a route that shows these parts has to
 * name it.
 */
import { Star } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { countryName, findCountry } from "@/kernel/places/countries";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import type { Deal, Review, ServiceArea, Vendor } from "./vendor";

const ONE_DECIMAL = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
/** How a vendor is named, placed, rated and priced wherever it shows. */
export function useVendorTexts() {
  const { t } = useTranslation("marketplace");
  const format = useFormat();
  return {
    name: ({ displayName }: Vendor) => displayName || t("card.unnamed"),
    place({ locationCity, locationRegion, locationCountry }: Vendor) {
      const country = findCountry(locationCountry);
      // A country that `findCountry` doesn't know is shown as it is stored instead of being
      // dropped. Empty parts are filtered out before joining, so a vendor with a city and a
      // country but no region gets one comma, not two.
      const parts = [locationCity, locationRegion, country ? countryName(country, format.locale) : locationCountry];
      return parts.filter(Boolean).join(", ");
    },
    // Null means that there is no rating and gives an empty string, whereas a rating of 0 would
    // still be shown. The fixed decimal makes 4 read "4.0". i18next uses the name `count` to pick
    // a plural form, so it can't be renamed freely.
    rating: ({ rating, reviewCount: count }: Vendor) =>
      rating === null ? "" : t("card.rating", { rating: format.number(rating, ONE_DECIMAL), count }),
    price({ pricingFrom, pricingCurrency, pricingUnit }: Vendor) {
      // Compared with null on purpose of the value 0, which is a price and is formatted as an
      // amount, not as "on request".
      if (pricingFrom === null) return t("card.priceOnRequest");
      // `pricingFrom` is in whole units, but the formatter is given minor units. In a currency
      // with two decimals, 250 is passed on as 25000.
      const amount = format.money(decimalToMinor(pricingFrom, pricingCurrency), pricingCurrency);
      // An empty unit is passed on as an empty string, and `trim` takes away the space that this
      // can leave at the end of the text.
      return t("pricing.from", { amount, unit: pricingUnit && t(`pricingUnit.${pricingUnit}`) }).trim();
    },
  };
}

/**
 * A vendor with none of the three flags gets an empty span. `empty:hidden` takes it out of the
 * layout, so it leaves no gap among its neighbours.
 */
export function VendorBadges({ vendor }: { vendor: Vendor }) {
  const { t } = useTranslation("marketplace");
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:gap-1.5 tw:empty:hidden">
      {vendor.isVerified && <Badge size="small" variant="success" text={t("card.verified")} />}
      {vendor.hasDeals && <Badge size="small" variant="orin" text={t("filters.hasDeals")} />}
      {vendor.servesRemote && <Badge size="small" variant="silver" text={t("filters.servesRemote")} />}
    </span>
  );
}

/**
 * The star is hidden from screen readers, so the text passed in has to make sense without it.
 */
export const Rating = ({ children }: { children: string }) => (
  <span className="tw:inline-flex tw:items-center tw:gap-1">
    <Star aria-hidden size={14} className="tw:fill-current" />
    {children}
  </span>
);

/** Rows under one another, or a line that says there are none. */
export function Rows({ empty, children }: { empty: string; children: ReactNode[] }) {
  // Emptiness is judged by the length of the array, so a child that renders nothing still counts
  // as a row. Leave unwanted records out before mapping them.
  if (children.length === 0) return <p className="tw:text-ink-soft">{empty}</p>;
  return <RecordList>{children}</RecordList>;
}

/**
 * `action` is a slot for a control that the caller supplies; without it the row only informs. The
 * level is also the key of its label, so each place level needs a text under `placeLevel`.
 */
export function ServiceAreaRow({ area, action }: { area: ServiceArea; action?: ReactNode }) {
  const { t } = useTranslation("marketplace");
  return (
    <RecordRow title={area.name} notes={[t(`placeLevel.${area.placeLevel}`), area.countryCode]}>
      {action}
    </RecordRow>
  );
}

export function DealRow({ deal }: { deal: Deal }) {
  const { t } = useTranslation("marketplace");
  const format = useFormat();
  // Only dates that are present reach the formatter; a missing one stays empty and is dealt with
  // in the next step.
  const [from, until] = [deal.validFrom, deal.validUntil].map((day) => day && format.venueDay(day));
  // Two dates give a range, a start alone gives just that day, and an end alone gives the "until"
  // text. With neither, the value stays empty and the line isn't rendered.
  const validity = from ? [from, until].filter(Boolean).join(" – ") : until && t("deals.until", { date: until });
  return (
    <li className="tw:flex tw:flex-col tw:gap-0.5 tw:py-2.5 tw:wrap-anywhere">
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-3">
        <p className="tw:font-semibold">{deal.headline || t("deals.untitled")}</p>
        <StatusBadge size="small" status={deal.status} text={t(`dealStatus.${deal.status}`)} />
      </div>
      {deal.offer && <p>{deal.offer}</p>}
      {deal.description && <p className="tw:text-ink-soft">{deal.description}</p>}
      {validity && <p className="tw:text-sm tw:text-ink-soft">{validity}</p>}
    </li>
  );
}

/**
 * The title, the text and the reply each appear only if they aren't empty. `whitespace-pre-line`
 * keeps the line breaks that were typed, while runs of spaces still collapse into one.
 */
export function ReviewRow({ review }: { review: Review }) {
  const { t } = useTranslation("marketplace");
  const format = useFormat();
  return (
    <li className="tw:flex tw:flex-col tw:gap-1 tw:py-2.5 tw:wrap-anywhere">
      <p className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:text-sm tw:text-ink-soft">
        <Rating>{t("reviews.rating", { rating: format.number(review.rating, ONE_DECIMAL) })}</Rating>
        {format.day(review.createdAt, { fallback: "" })}
      </p>
      {review.title && <p className="tw:font-semibold">{review.title}</p>}
      {review.body && <p className="tw:whitespace-pre-line">{review.body}</p>}
      {review.responseBody && (
        <div className="tw:mt-1 tw:rounded-control tw:border tw:border-line tw:p-3">
          <p className="tw:text-sm tw:text-ink-soft">{t("reviews.response")}</p>
          <p className="tw:whitespace-pre-line">{review.responseBody}</p>
        </div>
      )}
    </li>
  );
}
