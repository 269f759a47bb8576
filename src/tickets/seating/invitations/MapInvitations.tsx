/*
 * Lets one free seat be picked, in the finder or on the map, and opens the invitation dialog for
 * it. Both controls write the same `selected` list; the seat found from it enables the button, and
 * `invite` turns that seat into the dialog's target. The dialog is there as long as a target is
 * set: sending clears the selection, closing clears the target.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { NoSeatMap } from "../map/NoSeatMap";
import { PickableMap } from "../map/PickableMap";
import { SeatFinder } from "../map/SeatFinder";
import { relationsOf, useSeatMap, type LiveSeatMap } from "../map/useSeatMap";
import { SEAT_STATUSES } from "../renderer/seat-map-data";
import { InvitationDialog, type InvitationTarget } from "./InvitationDialog";

/** Invites to a seat of the platform's own map. */
export function MapInvitations({ event }: { event: Event }) {
  return (
    <LoadState of={useSeatMap(event)} isEmpty={(map) => !map} empty={<NoSeatMap eventId={event.id} />}>
      {(map) => map && <SeatChoice eventId={event.id} map={map} />}
    </LoadState>
  );
}

function SeatChoice({ eventId, map }: { eventId: string; map: LiveSeatMap }) {
  const { t } = useTranslation("events");
  // A list because the map takes one; only its first id is read.
  const [selected, setSelected] = useState<string[]>([]);
  const [target, setTarget] = useState<InvitationTarget>();
  const isFree = (id: string) => map.statuses[id] === SEAT_STATUSES.AVAILABLE;
  const free = map.places.filter(({ id }) => isFree(id));
  // Looked up among the free places on each render, so a seat that stops being available disables
  // the button even while its id is still selected.
  const seat = free.find(({ id }) => id === selected[0]);

  function invite({ id, name, tierId }: NonNullable<typeof seat>): void {
    // A tier without relations gives an empty list rather than undefined, and that is what makes
    // the dialog warn and refuse to send.
    const ticketTypes = relationsOf(map, tierId).map((each) => ({
      value: each.ticket_type_id,
      label: each.ticket_type_name,
    }));
    setTarget({ name, place: { seatId: id }, ticketTypes });
  }

  return (
    <Card title={t("predefinedInvitations.sendPredefinedInvitations")} subtitle={t("seatMap.inviteText")}>
      <div className="tw:mb-2 tw:flex tw:flex-wrap tw:gap-2">
        <SeatFinder
          className="tw:w-64"
          map={map}
          places={free}
          label={t("seatMap.findSeat")}
          chosen={seat}
          onChoose={(place) => setSelected(place ? [place.id] : [])}
        />
        <Button disabled={!seat} onClick={() => seat && invite(seat)}>
          {t("seatMap.invite")}
        </Button>
      </div>
      <PickableMap
        isSingle
        map={map}
        maxHeight={480}
        selected={selected}
        onChange={(ids) => setSelected(ids.filter(isFree))}
      />
      {target && (
        <InvitationDialog
          {...{ eventId, target }}
          onSent={() => setSelected([])}
          onClose={() => setTarget(undefined)}
        />
      )}
    </Card>
  );
}
