/*
 * Lets the user choose one event of the open brand, as a bare control or as a form field. Both
 * take brand, empty text and search settings from one hook, so that the two look and search alike.
 */
import { useTranslation } from "react-i18next";
import { EventField, EventPicker } from "@/kernel/pickers/EventPicker";
import type { FieldProps } from "@/kit/form/Field";
import { useVenueWork } from "./venue-work";

/**
 * A noneLabel of "" is kept, since only a missing one falls back to the general text.
 */
function useVenueEventSelect(noneLabel?: string) {
  const { t } = useTranslation("venueOps");
  return {
    brandId: useVenueWork().brandId,
    placeholder: noneLabel ?? t("shared.noEvent"),
    noOptionsMessage: t("shared.noEventsFound"),
    searchDelay: 250,
  };
}

interface VenueEventPickerProps {
  /** The event's id, or "". */
  value: string;
  onChange: (value: string) => void;
  id?: string;
  ariaLabel?: string;
  /** What is read while no event is chosen. */
  noneLabel?: string;
}

/** One of the brand's events. */
export function VenueEventPicker({ value, onChange, id, ariaLabel, noneLabel }: VenueEventPickerProps) {
  const { t } = useTranslation("venueOps");
  return (
    <EventPicker
      {...useVenueEventSelect(noneLabel)}
      isMulti={false}
      isClearable
      id={id}
      ariaLabel={ariaLabel ?? t("shared.event")}
      value={value}
      onChange={(chosen) => onChange(chosen)}
    />
  );
}

/** The same in a form. */
export function VenueEventField({ noneLabel, ...field }: FieldProps<string | string[]> & { noneLabel?: string }) {
  // The field's own props are spread last, so a label or placeholder among them replaces the one
  // set here.
  const { t } = useTranslation("venueOps");
  return <EventField label={t("shared.event")} {...useVenueEventSelect(noneLabel)} {...field} />;
}
