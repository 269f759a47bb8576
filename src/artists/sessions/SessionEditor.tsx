/*
 * Adds a session or edits an existing one in a single form dialog. With a session the form starts
 * from that record; without one it starts from a programme item, or blank if there is none.
 * Programme times are converted from the event's clock before they enter the form, and the same
 * helpers fill a new form and the button that copies moved programme times into an open one. The
 * notices about other items and about moves are worked out from the current values, so they follow
 * the typing.
 */
import { useId } from "react";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { fromZonedInputValue, toZonedInputValue } from "../event-clock";
import { MomentField } from "../MomentField";
import { placeOf, programmingItems, type ProgrammingItemRecord } from "../programming-items";
import { SameTimeNotice } from "../SameTimeNotice";
import { stages } from "../stages";
import { MovedNotice } from "../schedule/MovedNotice";
import { planOfSession } from "../schedule/same-time";
import { kindOfItem, SESSION_KINDS, sessions, type SessionRecord } from "../sessions";

interface SessionEditorProps {
  /** None for a new one. */
  session?: SessionRecord;
  /** What a new one is made from: its time, room and places come with it. */
  item?: ProgrammingItemRecord;
  onClose: () => void;
}

export function SessionEditor({ session, item, onClose }: SessionEditorProps) {
  const { timezone, startDate } = usePlannedEvent();
  const { t, dayLabel, kindLabel, timeRangeLabel } = useSessionLabels(timezone);
  const stageList = useCollection(stages).rows;
  const roomListId = useId();
  // Gives null, not a room with an empty name, so that a caller can fall back: the agenda button
  // keeps the room already in the form when the item has no place.
  const roomOf = (from: ProgrammingItemRecord) => {
    const name = placeOf(from, stageList);
    return name ? { name } : null;
  };
  const timesOf = ({ startAt, endAt }: ProgrammingItemRecord) => ({
    startsAt: fromZonedInputValue(startAt, timezone),
    endsAt: fromZonedInputValue(endAt ?? "", timezone),
  });
  // Stays undefined when no item was picked, which leaves a new session without preset values.
  // programmingItemId ties the session to its item, and the lookup of a moved item relies on that
  // tie.
  const fresh = item && {
    ...timesOf(item),
    title: item.title,
    kind: kindOfItem(item),
    room: roomOf(item),
    capacity: item.capacity,
    programmingItemId: item.id,
  };
  const form = useCollection(sessions).formOf(session, fresh);
  // Only a session flagged agendaTimeMoved can match. For a new session the callback is falsy on
  // each row, so no agenda time is offered.
  const moved = useCollection(programmingItems).rows.find(
    ({ id }) => session?.agendaTimeMoved && id === session.programmingItemId,
  );
  // An end must be later than its start: 17:00 to 17:00 is refused. The two are compared as
  // strings, and a missing start counts as the empty string, which any filled-in end exceeds, so
  // an end alone passes. The draft name carries the session's or item's id, which keeps their
  // drafts apart. MovedNotice needs a saved session whose start or room name differs from the
  // form's, so changing only the end doesn't raise it.
  return (
    <FormDialog
      {...form}
      title={t(session ? "form.editTitle" : "form.addTitle")}
      submitLabel={session ? undefined : t("actions.add")}
      draftName={session ? `session ${session.id}` : `session from ${item?.id}`}
      validate={({ startsAt, endsAt }) => ({
        endsAt: endsAt && endsAt <= (startsAt ?? "") ? t("form.endsBeforeStart") : undefined,
      })}
      onClose={onClose}
    >
      {({ patch, values, isSubmitting }) => (
        <>
          <TextField name="title" label={t("form.title")} required isFirst />
          {moved && (
            <Callout>
              <p>
                {t("form.agendaTime", {
                  when: [dayLabel(moved.startAt.slice(0, 10)), timeRangeLabel(timesOf(moved)), roomOf(moved)?.name]
                    .filter(Boolean)
                    .join(" · "),
                })}
              </p>
              <Button
                size="sm"
                variant="tertiary"
                onClick={() => patch({ ...timesOf(moved), room: roomOf(moved) ?? values.room })}
              >
                {t("form.useAgendaTime")}
              </Button>
            </Callout>
          )}
          <FieldRow>
            <MomentField usualDay={startDate} name="startsAt" label={t("form.startsAt")} />
            <MomentField
              isEnd
              usualDay={toZonedInputValue(values.startsAt, timezone) || startDate}
              name="endsAt"
              label={t("form.endsAt")}
            />
          </FieldRow>
          <FieldRow>
            <SelectField
              name="kind"
              label={t("form.kind")}
              options={SESSION_KINDS.map((value) => ({ value, label: kindLabel(value) }))}
            />
            <NumberField name="capacity" label={t("form.places")} hint={t("form.placesHint")} min={1} />
          </FieldRow>
          <FieldRow>
            <TextField name="room.name" label={t("form.room")} list={roomListId} />
            <TextField name="track" label={t("form.track")} />
          </FieldRow>
          <datalist id={roomListId}>
            {stageList.map(({ id, name }) => (
              <option key={id}>{name}</option>
            ))}
          </datalist>
          {!isSubmitting && <SameTimeNotice plan={planOfSession(values, timezone)} />}
          {session && (values.startsAt !== session.startsAt || values.room?.name !== session.room?.name) && (
            <MovedNotice plan={planOfSession(values, timezone)} isSession />
          )}
          {session && <RecordPeople kind="session" id={session.id} label={session.title} version={session.version} />}
        </>
      )}
    </FormDialog>
  );
}
