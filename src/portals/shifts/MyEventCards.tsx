/*
 * Shows up to two cards for one event: a form for the days on which somebody can work, and the
 * induction to read and confirm. Each card depends only on its own part of the event, so either
 * can be missing. Both send their changes through useMyShiftsActions with the event's id. The
 * availability form also sends the version that its values were based on.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { toSafeAddress } from "@/kit/values/web-address";
import type { MyShiftsPage } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useMyShiftsActions } from "./useMyShiftsActions";

interface MyEventCardsProps {
  token: string;
  event: MyShiftsPage["events"][number];
}

/** What the team needs to know, and to be sure of, before an event. */
export function MyEventCards({ token, event }: MyEventCardsProps) {
  const { t, dayLabel } = usePeopleLabels();
  // Renamed because the event has an induction of its own, which is taken out below.
  const { availability, induction: confirm } = useMyShiftsActions(token);
  const { id, induction } = event;
  // An event without days gets no availability card, and so no place for the note either.
  const { days, note, version } = event.availability;
  // The induction can be absent, and the address is worked out before that is checked.
  const address = toSafeAddress(induction?.url);
  // The form's key is the version, so a newly saved availability starts a new form from the new
  // values rather than leaving the old ones in place. Fields are named by position: the second
  // day's answer is "days.1.answer", and its values are looked up at index 1. The form's list must
  // therefore keep the order of the event's days. The time fields appear only while the day's
  // current answer is "available". The confirm button needs both an induction that isn't done and
  // the matching entry in allowedActions.
  return (
    <>
      {days.length > 0 && (
        <Card title={t("mine.availabilityTitle")} subtitle={t("mine.availabilityHint")}>
          <Form
            key={version}
            draftName={`availability ${id}`}
            initialValues={{ days, note }}
            onSubmit={(said) => availability({ eventId: id, version, ...said })}
          >
            {({ values }) => (
              <>
                {days.map(({ day }, at) => (
                  <div key={day} className="tw:flex tw:flex-col tw:gap-2">
                    <SelectField
                      name={`days.${at}.answer`}
                      label={t("mine.dayChoice", { day: dayLabel(day) })}
                      options={[
                        { value: "", label: t("mine.dayUnsaid") },
                        { value: "available", label: t("mine.dayAvailable") },
                        { value: "unavailable", label: t("mine.dayUnavailable") },
                      ]}
                    />
                    {values.days[at]?.answer === "available" && (
                      <FieldRow>
                        <TimeField name={`days.${at}.from`} label={t("mine.from", { day: dayLabel(day) })} />
                        <TimeField name={`days.${at}.to`} label={t("mine.to", { day: dayLabel(day) })} />
                      </FieldRow>
                    )}
                  </div>
                ))}
                <TextAreaField name="note" label={t("mine.note")} rows={2} autoResize maxLength={1000} />
                <SubmitButton variant="tertiary">{t("mine.saveAvailability")}</SubmitButton>
              </>
            )}
          </Form>
        </Card>
      )}
      {induction && (
        <Card
          title={induction.title || t("mine.induction")}
          addition={induction.done && <Badge size="small" variant="success" text={t("mine.inductionDone")} />}
          contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-3"
        >
          <p className="tw:m-0 tw:wrap-anywhere tw:whitespace-pre-line tw:empty:hidden">{induction.briefing}</p>
          {address && (
            <p className="tw:m-0">
              <a href={address} target="_blank" rel="noopener noreferrer">
                {t("mine.readInduction")}
              </a>
            </p>
          )}
          {!induction.done && induction.allowedActions.includes("confirm_read") && (
            <Button isLoading={confirm.isPending} onClick={() => confirm.start(id)}>
              {t("mine.confirmInduction")}
            </Button>
          )}
        </Card>
      )}
    </>
  );
}
