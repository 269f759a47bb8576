/*
 * Lets somebody say for each day of an event whether and when they can work, and warns where that
 * conflicts with shifts they hold. The form keeps its answers by day, hintFor compares the current
 * values with the shifts on each render, and submitting turns the answers back into a list. The
 * hints are advice only: they don't stop the form from being saved.
 */
import { Form } from "@/kernel/form/Form";
import { eveningOf } from "@/kernel/format/wall-clock";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import type { AvailableDay, MyEvent, MyPlace } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { SaveButton } from "../page/SaveButton";
import { useMyShiftsActions } from "./useMyShiftsActions";

interface AvailabilityCardProps {
  token: string;
  eventId: string;
  availability: MyEvent["availability"];
  /** Those that they can still give back, which this form doesn't do. */
  shifts: MyPlace[];
}

/** Whether somebody comes later than their shift starts, or goes before it ends. */
function isCutShort({ startsAt, endsAt }: MyPlace, { from, to }: AvailableDay): boolean {
  // Characters 11 to 16 of the timestamp are its clock time, such as "20:00", which compares
  // correctly as text.
  const [start, end] = [startsAt.slice(11, 16), endsAt.slice(11, 16)];
  // On the morning after, as for the form's own fields.
  const late = (clock: string, since: string) => (clock <= since ? `next ${clock}` : clock);
  // For a shift from 20:00 to 02:00 and somebody available from 18:00 to 01:00, the start fits,
  // but the ends become "next 01:00" and "next 02:00", so the shift is cut short. The word "next"
  // sorts after any digit, which puts the morning after behind every time of the evening. A
  // missing time sets no limit, and without a "from" the end is measured from the shift's start.
  return (!!from && from > start) || (!!to && late(to, from || start) < late(end, start));
}

/** The days of an event on which somebody can work. */
export function AvailabilityCard({ token, eventId, availability, shifts }: AvailabilityCardProps) {
  const { t, dayLabel } = usePeopleLabels();
  const actions = useMyShiftsActions(token);
  const hintFor = (said?: AvailableDay) => {
    // Only shifts that start on this calendar date; their hours are the ones compared with the
    // times given.
    const held = shifts.filter(({ startsAt }) => startsAt.slice(0, 10) === said?.day);
    // What begins after midnight belongs to the evening before, too.
    const isInNight = ({ startsAt }: MyPlace) => eveningOf(startsAt) === said?.day;
    // Being unavailable also conflicts with a shift that starts after midnight. The hours of such
    // a shift aren't compared below, since it has another date than the day in question.
    if (said?.answer === "unavailable") return (held.length > 0 || shifts.some(isInNight)) && t("mine.stillOnShift");
    return said?.answer === "available" && held.some((shift) => isCutShort(shift, said)) && t("mine.shiftIsLonger");
  };
  // On submit the list is built from the event's current days, in their order. A day that the form
  // has no entry for keeps its saved answer, and an entry for a day that has gone is left out. The
  // other values, the note among them, go along unchanged.
  return (
    <Card title={t("mine.availabilityTitle")} subtitle={t("mine.availabilityHint")}>
      <Form
        aria-label={t("mine.availabilityTitle")}
        draftPlace={`availability/${eventId}`}
        // By day: those that are over go from the list, also while somebody fills it in.
        initialValues={{ ...availability, days: Object.fromEntries(availability.days.map((each) => [each.day, each])) }}
        onSubmit={({ days, ...said }) =>
          actions.availability({ eventId, ...said, days: availability.days.map((each) => days[each.day] ?? each) })
        }
      >
        {({ values }) => (
          <>
            {availability.days.map(({ day }) => (
              <div key={day} className="tw:flex tw:flex-col tw:gap-2">
                <SelectField
                  name={`days.${day}.answer`}
                  label={t("mine.dayChoice", { day: dayLabel(day) })}
                  hint={hintFor(values.days[day])}
                  options={[
                    { value: "", label: t("mine.dayUnsaid") },
                    { value: "available", label: t("mine.dayAvailable") },
                    { value: "unavailable", label: t("mine.dayUnavailable") },
                  ]}
                />
                {values.days[day]?.answer === "available" && (
                  <FieldRow>
                    <TimeField name={`days.${day}.from`} label={t("mine.from", { day: dayLabel(day) })} />
                    <TimeField
                      name={`days.${day}.to`}
                      after={`days.${day}.from`}
                      label={t("mine.to", { day: dayLabel(day) })}
                    />
                  </FieldRow>
                )}
              </div>
            ))}
            <TextAreaField
              name="note"
              label={t("mine.note")}
              placeholder={t("mine.notePlaceholder")}
              rows={2}
              autoResize
              maxLength={1000}
            />
            <SaveButton size="lg" variant="tertiary">
              {t("mine.saveAvailability")}
            </SaveButton>
          </>
        )}
      </Form>
    </Card>
  );
}
