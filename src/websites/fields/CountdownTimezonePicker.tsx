/*
 * Offers the browser's time zones for a countdown and words the empty choice to fit the site. With
 * an event id it loads the event to name its zone in the placeholder, and falls back to an unnamed
 * wording while that zone isn't known.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";

/** Where a countdown's time is meant. Left empty, it is the event's place, or each visitor's own. */
export function CountdownTimezonePicker({ eventId, ...frame }: FieldProps<string> & { eventId: string | null }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.blockEditor" });
  const { value } = useField<string>(frame.name);
  const { data: event } = useEvent(eventId ?? undefined);
  // A set keeps the order of insertion and drops repeats, so the stored value and UTC come first
  // and appear once. The stored value is put in because the browser's list may not contain it.
  const zones = new Set([...(value ? [value] : []), "UTC", ...Intl.supportedValuesOf("timeZone")]);

  function placeholder() {
    if (!eventId) return t("timezone.visitorTimezone");
    const zone = event?.timezone?.replaceAll("_", " ");
    return zone ? t("timezone.eventTimezone", { zone }) : t("timezone.eventTimezoneUnnamed");
  }
  return (
    <SelectField
      {...frame}
      isClearable
      isDropdownSearchable
      placeholder={placeholder()}
      hint={t(eventId ? "hints.countdownEventTimezone" : "hints.countdownTimezone")}
      options={[...zones].map((zone) => ({ value: zone, label: zone.replaceAll("_", " ") }))}
    />
  );
}
