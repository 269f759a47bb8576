/*
 * Puts the venue form on the event's details page and lets admins and owners send a hidden
 * location out. VenueCard reads the open event and decides from the viewer's role and the saved
 * venue whether the form gets the send button. The button asks for confirmation, then posts to the
 * event's notify address.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { EventVenue } from "../../form/venue/EventVenue";
import { FormCard } from "./FormCard";

export function VenueCard({ hasVenueChanged }: { hasVenueChanged: boolean }) {
  const event = useOpenEvent();
  // Reads the saved event, not the form: hiding the location in the form doesn't bring up the
  // button until the event itself has the flag.
  const maySendLocation = getEventRolePermissions(event.self?.role).isAdminOrOwner && event.venue?.flagHidden;
  return (
    <FormCard name="venue" data-walkthrough="event-edit-venue">
      <EventVenue
        hasSales={event.hasSales}
        ownerControl={maySendLocation && <SendLocationButton event={event} disabled={hasVenueChanged} />}
      />
    </FormCard>
  );
}

/** Tells the ticket holders of a hidden location where it is. */
function SendLocationButton({ event, disabled }: { event: Event; disabled: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "venue" });
  // The request has no body, so a venue edited but not yet saved isn't in it. That is why the
  // button is disabled while hasVenueChanged is true.
  const path = `events/${event.id}/venue/notify/`;
  const send = useWrite({
    write: (_: void, attempt) => apiClient.post(path, undefined, attempt),
    // The venue is part of this key, so sending after a move has another key than sending before
    // it.
    once: () => [path, event.venue],
    confirm: { title: t("sendLocation"), message: t("sendLocationQuestion") },
    success: t("locationSent"),
  });
  return (
    <>
      <Button
        variant="tertiary"
        size="sm"
        fitContent
        disabled={disabled}
        isLoading={send.isPending}
        startIcon={<Icon name="send" size={16} />}
        data-confirms
        onClick={() => send.start()}
      >
        {t("sendLocation")}
      </Button>
      {send.dialog}
    </>
  );
}
