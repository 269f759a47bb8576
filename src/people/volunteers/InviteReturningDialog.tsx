/*
 * Lets somebody pick an earlier event, tick people who volunteered there and email them an
 * invitation to apply. The dialog's form holds everything that is sent: the event, the chosen ids
 * and the words of the email. ReturningPeople loads the people of the picked event and writes the
 * ticked ids back into that form. Picking another event empties the choice, so ids from one event
 * aren't sent with another. Submitting needs at least one person and a form to apply that is open
 * now.
 */
import { skipToken, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notedOptions } from "@/kernel/pickers/noted-options";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import type { SelectOption } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { EmailTemplateFields } from "./EmailTemplateFields";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import { earlierEventsQuery, formStateOf, returningQuery, type Programme } from "./volunteering";

interface InviteReturningDialogProps {
  eventId: string;
  programme: Programme;
  onClose: () => void;
}

/**
 * The dialog's form values, handed to inviteReturning as they are. The ids in `volunteerIds` come
 * from the list of `fromEventId`, so whatever changes the event must also clear them.
 */
interface Invitation {
  fromEventId: string;
  volunteerIds: string[];
  subject: string;
  message: string;
}

/** Asks the people who volunteered at an earlier event to apply again. */
export function InviteReturningDialog({ eventId, programme, onClose }: InviteReturningDialogProps) {
  const { t, format } = useVolunteeringLabels();
  const { inviteReturning } = useVolunteerProgrammeActions(eventId);
  const events = useQuery(earlierEventsQuery(eventId));
  // Each option carries `startsAt` beside its value and label, because notedOptions reads it back
  // to print the day next to the event's name. Until the events have loaded the list is empty.
  const options = events.data?.map(({ id, name, startsAt }) => ({ value: id, label: name, startsAt })) ?? [];
  // Any state other than "open" shows the warning and keeps the submit button disabled, however
  // many people are ticked. The list can still be browsed meanwhile.
  const isOpen = formStateOf(programme, useOpenEvent()) === "open";
  return (
    <FormDialog<Invitation>
      size="lg"
      title={t("returning.title")}
      draftName={false}
      initialValues={{
        fromEventId: options[0]?.value ?? "",
        volunteerIds: [],
        subject: t("returning.templates.subject"),
        message: t("returning.templates.message"),
      }}
      submitLabel={({ volunteerIds }) => t("returning.inviteSelected", { count: volunteerIds.length })}
      isSubmitDisabled={({ volunteerIds }) => !isOpen || !volunteerIds.length}
      onSubmit={inviteReturning}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          {!isOpen && <Callout iconName="warning">{t("returning.formClosed")}</Callout>}
          <LoadState of={events} failedTitle={t("errors.loadTitle")} empty={<p>{t("returning.noEvents")}</p>}>
            {() => (
              <>
                <SelectField
                  name="fromEventId"
                  label={t("returning.chooseEvent")}
                  options={options}
                  {...notedOptions(({ startsAt }: SelectOption & { startsAt?: string }) =>
                    format.venueDay(startsAt, { fallback: "" }),
                  )}
                  onChange={() => set("volunteerIds", [])}
                />
                <Field<string[]> name="volunteerIds">
                  {({ value, set: choose }) => (
                    <ReturningPeople
                      key={values.fromEventId}
                      {...{ eventId, earlierId: values.fromEventId }}
                      chosen={value ?? []}
                      onChange={choose}
                    />
                  )}
                </Field>
                {values.volunteerIds.length > 0 && (
                  <>
                    <p className="tw:text-ink-soft">{t("returning.prefillNote")}</p>
                    <EmailTemplateFields idPrefix="volunteer-invitation" required />
                  </>
                )}
              </>
            )}
          </LoadState>
        </>
      )}
    </FormDialog>
  );
}

/**
 * The choice belongs to the dialog's form: `chosen` comes in and `onChange` replaces it as a
 * whole, so callers get the full new list of ids and not a difference.
 */
interface ReturningPeopleProps {
  eventId: string;
  earlierId: string;
  chosen: string[];
  onChange: (volunteerIds: string[]) => void;
}

function ReturningPeople({ eventId, earlierId, chosen, onChange }: ReturningPeopleProps) {
  const { t, format } = useVolunteeringLabels();
  // Narrows what the table shows and leaves `chosen` alone. The dialog gives this component the
  // earlier event's id as its key, so picking another event mounts it anew and the filter is on
  // again.
  const [isSuggestedOnly, setSuggestedOnly] = useState(true);
  const read = returningQuery(eventId, earlierId);
  // With skipToken the query stays idle until an earlier event is picked, while its key and other
  // options remain those of returningQuery. Without it, people would be asked for with no event to
  // look in.
  const people = useQuery({ ...read, queryFn: earlierId ? read.queryFn : skipToken });
  return (
    <LoadState
      of={people}
      loading={<LoadingPanel title={t("returning.loading")} />}
      failedTitle={t("errors.loadTitle")}
      empty={<p>{t("returning.empty")}</p>}
    >
      {(all) => {
        // Counted from everybody, so the number and the button beside it stay the same whether or
        // not the filter is on. The button replaces the choice: with A ticked by hand and B and C
        // suggested, it leaves only B and C chosen.
        const suggested = all.filter((person) => person.suggested);
        return (
          <div className="tw:flex tw:flex-col tw:gap-3">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
              <TwCheckbox
                label={t("returning.suggestedOnly")}
                checked={isSuggestedOnly}
                onChange={({ target }) => setSuggestedOnly(target.checked)}
              />
              {suggested.length > 0 && (
                <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
                  <span className="tw:text-ink-soft">{t("returning.suggestedCount", { count: suggested.length })}</span>
                  <Button
                    size="sm"
                    variant="tertiary"
                    onClick={() => onChange(suggested.map(({ volunteerId }) => volunteerId))}
                  >
                    {t("returning.inviteSuggested")}
                  </Button>
                </div>
              )}
            </div>
            <DataTable
              aria-label={t("returning.title")}
              data={isSuggestedOnly ? suggested : all}
              getRowId={({ volunteerId }) => volunteerId}
              selection={{
                selectedIds: new Set(chosen),
                // The table works with a set and the form with an array, so the ids are converted
                // on the way in and on the way out.
                onChange: (ids) => onChange([...ids]),
                labelOf: ({ fullName }) => t("applications.select", { name: fullName }),
              }}
              columns={[
                {
                  key: "fullName",
                  title: t("hours.name"),
                  sortable: true,
                  width: "minmax(220px, 2fr)",
                  // The note depends on shifts assigned and not on shifts worked. Somebody with 2
                  // assigned and 0 worked still gets a record, which shows that they didn't turn
                  // up for either; only 0 assigned reads as having none.
                  render: ({ fullName, assigned, worked, hours }) => (
                    <NotedCell
                      notes={
                        assigned
                          ? t("returning.record", { worked, assigned, hours: format.number(hours) })
                          : t("returning.noRecord")
                      }
                    >
                      {fullName}
                    </NotedCell>
                  ),
                },
                {
                  key: "reason",
                  title: t("orin.summary"),
                  isMobileSummary: true,
                  // The reason arrives as a code and is looked up among the translated texts, so a
                  // new code needs a text of its own.
                  render: ({ reason }) => t(`returning.reasons.${reason}`, ""),
                },
              ]}
            />
          </div>
        );
      }}
    </LoadState>
  );
}
