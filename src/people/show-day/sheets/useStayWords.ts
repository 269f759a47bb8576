/*
 * Turns the parts of an act's stay, and the changes made to them, into translated text. An item
 * becomes a title and a list of details chosen by its kind. A change becomes one line per field,
 * for which the label and both values are looked up separately. Wording and formats come from the
 * two label hooks.
 */
import { useTranslation } from "react-i18next";
import type { StayChange, StayItem } from "../../day-sheet";
import { useShowDayLabels } from "../useShowDayLabels";
import { useSmallItemsLabels } from "../../useSmallItemsLabels";

/** Of a hotel, what only its booking needs. */
const BOOKKEEPING = ["room_rate", "booking_reference", "confirmation_code", "block_id"];

/** How the parts of an act's stay are told. */
export function useStayWords() {
  // Needed to ask whether a key exists, which `t` doesn't tell.
  const { i18n } = useTranslation();
  const { t, clockLabel, dayLabel, dayTimeLabel } = useSmallItemsLabels();
  const { kindLabel } = useShowDayLabels();

  function titleOf({ kind, ...item }: Pick<StayItem, "kind"> & Partial<StayItem>): string {
    const { flightNumber, name, callKind } = item.details ?? {};
    if (kind === "flight") return t("stay.titles.flight", { number: flightNumber }).trim();
    if (kind === "pickup") return t("stay.titles.pickup");
    if (kind === "hotel") return name || t("stay.titles.hotel");
    return kindLabel(callKind || kind);
  }

  function detailsOf({ kind, endsAt, details }: StayItem): string[] {
    const { from, to, location, driverName, vehicle, checkIn, checkOut, rooms, address, stage } = details;
    const until = endsAt && clockLabel(endsAt);
    // The three lists are built before `kind` picks one, so an entry must cope with details that
    // its item lacks. Other kinds get the end time and the stage.
    const parts = {
      flight: [from && to && t("stay.fromTo", { from, to }), until && t("stay.arrives", { time: until })],
      pickup: [location, driverName && t("stay.driver", { name: driverName }), vehicle],
      hotel: [
        checkIn && checkOut && t("stay.nights", { from: dayLabel(checkIn), to: dayLabel(checkOut) }),
        rooms > 0 && t("stay.rooms", { count: rooms }),
        address,
      ],
    }[kind] ?? [until && t("stay.until", { time: until }), stage];
    // Drops what the conditions above left as undefined, false or "".
    return parts.filter((part): part is string => !!part);
  }

  // The two known fields go first, then the shape of the value decides: "2027-07-04" gets a day
  // label, "2027-07-04 23:30" a day and time, and other text stays as it is.
  function valueOf(field: string, value: string): string {
    if (!value) return "—";
    if (field === "call_kind") return kindLabel(value);
    if (field === "direction") return t(`stay.directions.${value}`, value.replaceAll("_", " "));
    if (/^\d{4}-\d\d-\d\d$/.test(value)) return dayLabel(value);
    return /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d/.test(value) ? dayTimeLabel(value) : value;
  }

  const labelOf = (kind: string, field: string) => {
    // A label for the kind itself wins over the shared one under `any`; without either, the raw
    // field name is shown.
    const known = [`${kind}.${field}`, `any.${field}`].find((key) => i18n.exists(`eventSmallItems:stay.fields.${key}`));
    return known ? t(`stay.fields.${known}`) : field;
  };

  const changesOf = ({ kind, fields }: StayChange) =>
    fields
      .filter(({ field }) => kind !== "hotel" || !BOOKKEEPING.includes(field))
      .map(({ field, from, to }) =>
        t("stay.fieldChange", { field: labelOf(kind, field), from: valueOf(field, from), to: valueOf(field, to) }),
      );

  return { titleOf, detailsOf, changesOf };
}
