/*
 * Tells the organiser of a published event what comes next, by one of two routes. An event open to
 * buyers gets its public link to copy, with the start of sales if that is still ahead. An event
 * for invited guests only gets a way to its invitations page instead. Closing the notice is left
 * to the caller, who holds the state behind it.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { buildPublicEventUrl, type Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { useSalesStart } from "../useSalesStart";

/** What to do next, once the event was published. */
export function PublishedNotice({ event, onDismiss }: { event: Event; onDismiss: () => void }) {
  return (
    <Callout iconName="tick-circle" onDismiss={onDismiss} className="tw:mb-4 tw:md:mb-5">
      {event.flagInvitationsOnly ? <ToInvitations event={event} /> : <PublicLink event={event} />}
    </Callout>
  );
}

/** Brings the address that buyers open, for the organiser to send out, and says from when on they can buy there. */
function PublicLink({ event }: { event: Event }) {
  const { t } = useTranslation(["common", "events"]);
  const format = useFormat();
  // The address is asked for as published, whatever the event at hand says, and without a preview
  // key, since it is meant to be passed on.
  const link = buildPublicEventUrl(event, "event", true);
  const salesStart = useSalesStart(event);
  // The scheme is cut from the shown text only; the link and the copied text keep the full
  // address. The sales line is left out when there is no start or it has passed in the event's own
  // timezone.
  return (
    <>
      <p>
        {t("events:publish.publicLink")}{" "}
        <a href={link} target="_blank" rel="noreferrer" className="tw:link">
          {link.replace(/^https?:\/\//, "")}
        </a>
      </p>
      {salesStart && !hasPassed(salesStart, event.timezone) && (
        <p>{labelled(t("events:publish.ticketsOnSale"), format.venueTime(salesStart))}</p>
      )}
      <Button variant="tertiary" size="sm" onClick={() => void copyAndTell(link, t("events:container.linkCopied"))}>
        {t("copyLink")}
      </Button>
    </>
  );
}

/** The event's address alone lets nobody buy. */
function ToInvitations({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  // Rendered as a router link, so that it changes page without reloading the app.
  return (
    <>
      <p>{t("eventSettings.invitationsOnlyHint")}</p>
      <Button as={Link} variant="tertiary" size="sm" to={`/event/${event.id}/invitations`}>
        {t("invitation.sendInvitations")}
      </Button>
    </>
  );
}
