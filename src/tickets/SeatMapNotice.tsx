/*
 * Tells what is still missing before an event sells seats from a drawn map, and offers the last
 * step as a button. The step is chosen from the types' map ids and the event's flag: first a type
 * needs a map, then the event must have the flag on.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { useSaveEvent } from "./page/useSaveEvent";
import { usesSeatChart } from "./seating/chart/chart-service";

interface SeatMapNoticeProps {
  event: Event;
  types: readonly { seatMapId?: string | null }[];
  className?: string;
}

/** A drawn map sells no seat until a type has it and the event uses it. */
export function SeatMapNotice({ event, types, className }: SeatMapNoticeProps) {
  const { t } = useTranslation("events", { keyPrefix: "ticket.seatMap" });
  const saveEvent = useSaveEvent(event);
  // Wrapped in a mutation so that the button can show that the save is running.
  const switchOn = useMutation({ mutationFn: () => saveEvent({ flagSeatMapAllowed: true }, t("switchedOn")) });
  const isAttached = types.some(({ seatMapId }) => seatMapId);
  // Silent for an event with a seat chart, or when both steps are done. A map on a type with the
  // flag off gives the button; with no map on a type there is only the hint, even if the flag is
  // on.
  if (usesSeatChart(event) || (isAttached && event.flagSeatMapAllowed)) return null;
  return (
    <Callout className={className}>
      {isAttached ? sentences(t("switchOnHint"), event.hasSales && t("soldBefore")) : t("attachHint")}
      {isAttached && (
        <Button
          variant="tertiary"
          size="sm"
          data-confirms
          isLoading={switchOn.isPending}
          onClick={() => switchOn.mutate()}
        >
          {t("switchOn")}
        </Button>
      )}
    </Callout>
  );
}
