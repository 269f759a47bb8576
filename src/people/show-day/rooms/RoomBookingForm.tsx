/*
 * Books a room or changes a booking, with the times edited as clocks and saved as full start and
 * end times. Choosing a performer fills in the name and, where a set is found among the cues, a
 * window around it. On saving, the clocks are turned back into dated times before the collection's
 * own submit runs. A clash reported by the server is listed in the form, which stays in charge of
 * the failure.
 */
import { labelled } from "@/kit/values/labelled";
import { artists as artistList } from "@/artists/artists";
import { programmingItems } from "@/artists/programming-items";
import { useNoneYet } from "@/artists/useNoneYet";
import { conflictCopyOf, failureCode } from "@/kernel/api/failures";
import { list, parse, record, text } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import { useState } from "react";
import type { Cue } from "../../cues";
import { roomBookings, type DressingRoom, type RoomBooking } from "./dressing-rooms";
import { useShowDayLabels } from "../useShowDayLabels";
import { timeOn, type ShowDay } from "../show-days";
import { datedWindow, defaultWindow } from "./room-window";

interface RoomBookingFormProps {
  room: DressingRoom;
  /** None for a new one. */
  booking?: RoomBooking;
  day: ShowDay;
  days: ShowDay[];
  cues: Cue[];
  onClose: () => void;
}

/**
 * The part of the server's conflict answer that is read on a clash: who holds the room, and from
 * when until when.
 */
const Clashes = record({ clashes: list(record({ occupant: text, startsAt: text, endsAt: text })) });

/** Gives a room to an act, around its set, or to anybody else. */
export function RoomBookingForm({ room, booking, day, days, cues, onClose }: RoomBookingFormProps) {
  const { t, clocks } = useShowDayLabels();
  const artists = useCollection(artistList);
  const noneYet = useNoneYet();
  // For a new booking only the room is given beforehand; for an existing one the form starts from
  // its stored values.
  const form = useCollection(roomBookings).formOf(booking, { roomId: room.id });
  const [clashes, setClashes] = useState<{ occupant: string; startsAt: string; endsAt: string }[]>([]);
  const programme = useCollection(programmingItems).rows;
  /** A cue names the first of those who play together. */
  const actsOf = ({ programmingItemId, talentBookingId }: Cue) => [
    talentBookingId,
    ...(programme.find(({ id }) => id === programmingItemId)?.participants ?? []).map((each) => each.talentBookingId),
  ];
  // Takes the first cue of kind "set" in which the performer plays, in the order of cues. The
  // check on artistId keeps a cleared choice from matching a cue whose own talentBookingId is
  // empty.
  const setOf = (artistId: string | null) =>
    cues.find((cue) => cue.kind === "set" && !!artistId && actsOf(cue).includes(artistId));

  // Cuts the clock out of the text without converting any time zone: a startsAt with "T18:30:00"
  // after its date gives "18:30". The full times stay in the row beside the clocks.
  const withClocks = (row: RoomBooking) => ({
    ...row,
    from: row.startsAt.slice(11, 16),
    until: row.endsAt.slice(11, 16),
  });
  type Values = ReturnType<typeof withClocks>;

  async function save({ from, until, ...values }: Values, submission: { changes: Partial<Values> }) {
    // The clocks exist only in this form, so they are taken out of the changes before those go to
    // the collection.
    const { from: _from, until: _until, ...changes } = submission.changes;
    // Changing one clock rewrites both times, because the end is worked out from the start. If
    // only until goes from 20:00 to 21:00, startsAt is sent again too. With neither touched, an
    // existing booking keeps its stored times and dates.
    const hasMoved = _from !== undefined || _until !== undefined || !booking;
    const times = hasMoved ? datedWindow(timeOn(days, day, from), until) : {};
    // Clears the clashes of an earlier try, so that they don't linger beside the outcome of this
    // one.
    setClashes([]);
    try {
      await form.onSubmit({ ...values, ...times }, { changes: { ...changes, ...times } });
    } catch (failure) {
      if (failureCode(failure) === "dressing_room_clash") setClashes(parse(Clashes, conflictCopyOf(failure)).clashes);
      // Thrown again for every failure, clash or not: it lets the dialog learn that saving failed
      // and keeps the success notice below from showing.
      throw failure;
    }
    notifySuccess(t(booking ? "dressingRooms.toasts.bookingSaved" : "dressingRooms.toasts.booked"));
  }

  return (
    <FormDialog<Values>
      size="sm"
      title={t(booking ? "dressingRooms.bookingForm.editTitle" : "dressingRooms.bookingForm.title", {
        room: room.name,
      })}
      submitLabel={booking ? t("actions.save") : t("dressingRooms.bookThis")}
      draftName={false}
      initialValues={withClocks(form.initialValues)}
      valuesOf={(copy) => withClocks(form.valuesOf(copy))}
      onSubmit={save}
      onClose={onClose}
    >
      {({ patch }) => (
        <>
          <SelectField
            isSearchable
            isClearable
            name="talentBookingId"
            label={t("dressingRooms.bookingForm.performer")}
            placeholder={t("dressingRooms.bookingForm.nobody")}
            options={artists.rows.map(({ id, name }) => ({ value: id, label: name }))}
            noOptionsMessage={noneYet("artists", artists.rows)}
            onChange={(artistId) => {
              const artist = artists.rows.find(({ id }) => id === artistId);
              const set = setOf(artistId);
              // The window is laid on the date the set starts on, or on the shown day when no set
              // is found.
              const around = defaultWindow(set, set?.startsAt.slice(0, 10) ?? day.date);
              // Clearing the performer finds no artist and leaves the occupant and times as they
              // are. With an artist but no from in the window, only the name is filled in, so
              // times already entered survive.
              if (artist) patch({ occupant: artist.name, ...(around.from && around) });
            }}
          />
          <TextField name="occupant" label={t("dressingRooms.bookingForm.occupant")} required />
          <FieldRow>
            <TimeField name="from" label={t("dressingRooms.bookingForm.from")} required />
            <TimeField name="until" after="from" label={t("dressingRooms.bookingForm.until")} required />
          </FieldRow>
          {clashes.length > 0 && (
            <Callout iconName="warning">
              {clashes.map((clash, place) => (
                <p key={place}>{labelled(clash.occupant, clocks(clash))}</p>
              ))}
            </Callout>
          )}
        </>
      )}
    </FormDialog>
  );
}
