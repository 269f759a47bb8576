import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { isEventCancelled, isEventPast, outlastsFirstDay } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import type { TicketType } from "@/tickets/ticket-type";
import { lastsSeveralDays } from "./form/wall-clock";

/**
 * Names the tickets with which nobody gets in on a festival's second day after the first, before they stand at the door.
 * Only the organiser knows which of them are passes. The event's own rule would let in day tickets on each day, too.
 */
export function EntryOnceNotice() {
  const { t } = useTranslation("events");
  const format = useFormat();
  const event = useOpenEvent();
  const mayEdit = useMay("event.manage");
  // A type on a season's seat map is sold for one night, which needs no rule, or for all of them.
  const hasNights = event.seatProvider === "seats_io";
  // A season of any length is come to again and again.
  const isForSeveralDays = hasNights ? outlastsFirstDay : lastsSeveralDays;
  const isAsked =
    isForSeveralDays(event) &&
    !event.eventRules?.ticket_scan_rules?.length &&
    !isEventPast(event) &&
    !isEventCancelled(event);
  const types = useQuery({ ...ticketTypesQuery(event.id), enabled: isAsked });
  const hasOwnEntry = ({ ticketScanRules, checkInStart, checkInEnd }: TicketType) =>
    !!ticketScanRules?.length ||
    (!!(checkInStart || checkInEnd) && !isForSeveralDays({ startDate: checkInStart, endDate: checkInEnd }));
  const once = types.data?.filter((type) => type.active && !hasOwnEntry(type));
  if (!isAsked || !once?.length) return null;
  return (
    <Callout>
      {t(hasNights ? "entryRules.onceForAllDays" : "entryRules.onceInAll", {
        tickets: format.and(once.map(({ displayName }) => displayName)),
      })}
      {mayEdit && (
        <div>
          <Button as={Link} to={`/event/${event.id}/tickets`} variant="tertiary" size="sm">
            {t("entryRules.openTickets")}
          </Button>
        </div>
      )}
    </Callout>
  );
}
