/*
 * Lists the dressing rooms with their bookings for one day and opens the dialogs that change them.
 * Rooms and bookings are two collections, joined here by roomId after the bookings are narrowed to
 * the day. One state value says which dialog is open, and removals run through a shared question
 * first. The rows only call back, so all decisions about dialogs and removals are made here.
 */
import { useState } from "react";
import type { StageRecord } from "@/artists/stages";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useCollection } from "@/workspace/useCollection";
import type { Cue } from "../../cues";
import { dressingRooms, roomBookings, type DressingRoom, type RoomBooking } from "./dressing-rooms";
import { useShowDayLabels } from "../useShowDayLabels";
import { DressingRoomRow } from "./DressingRoomRow";
import { RoomBookingForm } from "./RoomBookingForm";
import { RoomForm } from "./RoomForm";
import { RoomPlanDialog } from "./RoomPlanDialog";
import { dayOf, type ShowDay } from "../show-days";

interface DressingRoomsPanelProps {
  day: ShowDay;
  days: ShowDay[];
  /** Those of the day, by which an act's room is planned. */
  cues: Cue[];
  stages: StageRecord[];
  canManage: boolean;
}

/**
 * As a union, this allows one dialog at a time and makes a booking impossible to open without its
 * room. A missing room or booking inside it means a new one is being made.
 */
type Open =
  | { what: "room"; room?: DressingRoom }
  | { what: "booking"; room: DressingRoom; booking?: RoomBooking }
  | { what: "plan" };

/** Who has which room on a day. */
export function DressingRoomsPanel({ day, days, cues, stages, canManage }: DressingRoomsPanelProps) {
  const { t, dayLabel } = useShowDayLabels();
  const rooms = useCollection(dressingRooms);
  const bookings = useCollection(roomBookings);
  const [open, setOpen] = useState<Open>();
  const question = useConfirm();
  const close = () => setOpen(undefined);
  // The day of a booking is decided by dayOf from the list of days, not by cutting the date out of
  // startsAt, so the full days list is needed here and not just the chosen day.
  const ofDay = bookings.rows.filter(({ startsAt }) => dayOf(days, startsAt) === day.date);

  // Resolves once the question is answered, and callers go on only with a truthy answer. The
  // question is drawn by question.dialog at the end of the card; without that there would be
  // nothing to answer.
  const ask = (title: string, message: string, confirmLabel: string) =>
    question.confirm({ title, message, confirmLabel, cancelLabel: t("actions.keep"), tone: "danger" });

  // The texts are settled before the question, and the removal starts only after it. The empty
  // second callback handles a rejection, so a failed removal shows no success notice and leaves no
  // unhandled promise.
  async function removeRoom(room: DressingRoom) {
    const title = t("dressingRooms.removeTitle", { name: room.name });
    if (!(await ask(title, t("dressingRooms.removeBody"), t("actions.remove")))) return;
    rooms.remove(room).then(
      () => notifySuccess(t("dressingRooms.toasts.roomRemoved")),
      () => {},
    );
  }

  // Follows the same order as removeRoom, but on the bookings collection; the room itself stays.
  async function cancel(booking: RoomBooking) {
    const title = t("dressingRooms.cancelTitle", { name: booking.occupant });
    const message = t("dressingRooms.cancelBody", { room: booking.roomName });
    if (!(await ask(title, message, t("dressingRooms.cancelBooking")))) return;
    bookings.remove(booking).then(
      () => notifySuccess(t("dressingRooms.toasts.bookingCancelled")),
      () => {},
    );
  }

  // LoadState follows the bookings until they have data, then the rooms. The data is set to
  // undefined in the first case so that it can't be taken for loaded content. If only the rooms
  // were awaited, each would briefly read as free all day. The rooms' own emptiness decides
  // whether the empty text appears, so a day without bookings still lists them.
  return (
    <Card
      icon="building"
      title={t("dressingRooms.title")}
      subtitle={dayLabel(day.date)}
      data-walkthrough={runOfShowWalkthrough.anchors.dressingRooms}
      rightAction={
        canManage && (
          <>
            {rooms.rows.length > 0 && (
              <Button size="sm" variant="tertiary" onClick={() => setOpen({ what: "plan" })}>
                {t("dressingRooms.letOrin")}
              </Button>
            )}
            <Button size="sm" variant="tertiary" onClick={() => setOpen({ what: "room" })}>
              {t("dressingRooms.form.addRoom")}
            </Button>
          </>
        )
      }
    >
      <LoadState
        of={bookings.data ? rooms : { ...bookings, data: undefined }}
        empty={<p className="tw:text-ink-soft">{t("dressingRooms.empty")}</p>}
      >
        {() => (
          <ul className="tw:divide-y tw:divide-line">
            {rooms.rows.map((room) => (
              <DressingRoomRow
                key={room.id}
                room={room}
                bookings={ofDay.filter(({ roomId }) => roomId === room.id)}
                actions={
                  canManage
                    ? {
                        // Serves both uses of the row: called with a booking it opens that one,
                        // called with nothing it leaves booking undefined and the form starts a
                        // new one.
                        onBook: (booking) => setOpen({ what: "booking", room, booking }),
                        onEdit: () => setOpen({ what: "room", room }),
                        // removeRoom is async while the row expects no result, so void marks the
                        // promise as deliberately not awaited.
                        onRemove: () => void removeRoom(room),
                        onCancel: (booking) => void cancel(booking),
                      }
                    : undefined
                }
              />
            ))}
          </ul>
        )}
      </LoadState>
      {open?.what === "room" && <RoomForm room={open.room} stages={stages} onClose={close} />}
      {open?.what === "booking" && (
        <RoomBookingForm room={open.room} booking={open.booking} {...{ day, days, cues }} onClose={close} />
      )}
      {open?.what === "plan" && <RoomPlanDialog day={day.date} onClose={close} />}
      {question.dialog}
    </Card>
  );
}
