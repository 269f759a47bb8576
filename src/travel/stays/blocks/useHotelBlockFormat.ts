/*
 * Turns the fields of a hotel block and of its history entries into translated text. The hook
 * binds one translator and one formatter and hands back plain functions, so a component calls it
 * once and applies them to each block it shows. Days pass through one shared helper, which keeps
 * dates alike across the night range, the release text and the booking deadline.
 */
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { isForBuyers, type HistoryEntry, type HotelBlock } from "./hotel-blocks";

/** The words for a hotel block. */
export function useHotelBlockFormat() {
  const { t } = useTranslation("eventHotelBlocks");
  const format = useFormat();

  const day = (night: string | null | undefined) => format.shortDay(night, { fallback: "" });

  /** A buyers' price, which is a decimal. */
  function price(amount: string | null | undefined, currency: string | null | undefined): string {
    if (!amount || !currency) return "";
    // Only a three-letter code is converted to minor units. With any other currency text, or an
    // amount that converts to null, the two are shown as they came: "120" and "points" read "120
    // points".
    const minor = /^[A-Za-z]{3}$/.test(currency) ? decimalToMinor(amount, currency) : null;
    return minor === null ? `${amount} ${currency}` : format.money(minor, currency);
  }

  function nights({ firstNight, lastNight, nights: { length: count } }: HotelBlock): string {
    const range =
      firstNight === lastNight ? day(firstNight) : t("card.range", { from: day(firstNight), to: day(lastNight) });
    return t("card.nights", { range, count });
  }

  function release({ release: { date, daysLeft } }: Pick<HotelBlock, "release">): string {
    if (!date || daysLeft === null) return t("card.noReleaseDate");
    if (daysLeft < 0) return t("card.releasePassed", { date: day(date) });
    // Zero is falsy, so 0 days left gives the text for today and 3 gives the countdown; negative
    // numbers have already returned above.
    return daysLeft ? t("card.releaseIn", { count: daysLeft, date: day(date) }) : t("card.releaseToday");
  }

  function bookBy({ release: { date, daysLeft } }: Pick<HotelBlock, "release">): string {
    if (!date || daysLeft === null) return t("buyers.card.noBookBy");
    return t(`buyers.card.${daysLeft < 0 ? "bookingClosed" : "bookUntil"}`, { date: day(date) });
  }

  function rate(block: HotelBlock): string {
    if (!block.rate) return "";
    const { amountCents, amount, currency } = block.rate;
    return isForBuyers(block)
      ? t("buyers.card.price", { amount: price(amount, currency) })
      : t("card.rate", { amount: format.money(amountCents, currency) });
  }

  function blockName({ roomType, hotelName, label }: Pick<HotelBlock, "roomType" | "hotelName" | "label">): string {
    const hotel = roomType
      ? t("card.nameWithLabel", { hotel: roomType.propertyName, label: roomType.name })
      : (hotelName ?? t("card.hotelRemoved"));
    return label ? t("card.nameWithLabel", { hotel, label }) : hotel;
  }

  function historyLine({ actorKind, actorName, kind, roomNights: count, stayName, changes }: HistoryEntry): string {
    // An actor kind outside these two gives undefined, and the line then uses the actor's name or,
    // without one, the words for someone.
    const system = { orin: t("history.byOrin"), system: t("history.bySystem") }[actorKind];
    // The raw field name is the default text, so a field without a translation still appears in
    // the line.
    const fields = Object.keys(changes).map((name) => t(`history.fields.${name}`, name));
    return t("history.line", {
      who: system ?? (actorName || t("history.bySomeone")),
      what: t(`history.kinds.${kind}`, { count, name: stayName, fields: fields.join(comma()) }),
    });
  }

  return {
    t,
    format,
    day,
    nights,
    release,
    bookBy,
    rate,
    blockName,
    historyLine,
    /** On the user's clock. */
    when: (moment: string) => format.shortMoment(moment, { fallback: "" }),
  };
}
