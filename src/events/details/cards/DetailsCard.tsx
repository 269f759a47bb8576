/*
 * Lays out the card with the event's brand, names, slug and minimum age, and keeps no form state
 * of its own.
 */
import { useTranslation } from "react-i18next";
import { isEventCancelled } from "@/kernel/events/event-time";
import { FieldRow } from "@/kit/form/Field";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { EventNameFields } from "../../form/EventNameFields";
import { EventSlugField } from "../../form/EventSlugField";
import { useIsVlDomain } from "../../form/form-config";
import { MinimumAgeField } from "../../form/MinimumAgeField";
import { BrandField } from "./BrandField";
import { FormCard } from "./FormCard";

export function DetailsCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const isVlDomain = useIsVlDomain();
  // The minimum age is left out on the partner domain and for online events. A cancelled event
  // still shows it, but locked. FormCard uses the name to look up the title and the fields that
  // its badge watches.
  return (
    <FormCard name="details" data-walkthrough="event-edit-details">
      <BrandField />
      <EventNameFields />
      <EventSlugField eventId={event.id} hint={event.isOnlineEvent ? t("onlineEventForm.slugHint") : undefined} />
      {!isVlDomain && !event.isOnlineEvent && (
        <FieldRow>
          <MinimumAgeField disabled={isEventCancelled(event)} />
        </FieldRow>
      )}
    </FormCard>
  );
}
