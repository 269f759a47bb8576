/*
 * Lets the user copy an event under a new name and new dates, choosing which extra parts go along.
 * The form starts from proposedCopy and the proposed switches; validation turns the keys from
 * duplicateProblems into translated messages, and submitting sends the values through one
 * useWrite. After a success the user is taken to the copy's details. StartField and PayoutBadge
 * run hooks of their own, one on the form's values and the other on the event's latest data.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { displayNameLength, type Event } from "@/kernel/events/event";
import { DUPLICATE_EVENT } from "@/kernel/events/event-actions";
import { useEvent } from "@/kernel/events/event-query";
import { trackPixelEvent } from "@/kernel/pixel";
import { Badge } from "@/kit/badges/Badge";
import { form_helper_reset } from "@/kit/form/edited-fields";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { asClock } from "@/kernel/format/wall-clock";
import { FieldRow } from "@/kit/form/Field";
import { DateField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import { toPayoutValues } from "../details/payout";
import { useLastDates } from "../form/useLastDate";
import { COPY_OPTIONS, datesWithStart, duplicateProblems, proposedCopy, type DuplicateValues } from "./duplicate";

/**
 * Translation keys of the badges that tell what goes along regardless. They are only shown and
 * aren't part of the copy switches sent with the request.
 */
const ALWAYS_COPIED = [
  "detailVenueDetails",
  "detailDescriptionMedia",
  "detailEventSettings",
  "detailTicketSettings",
  "detailTicketTypes",
  "detailExternalTracking",
  "detailAdvancedOptions",
];

/** What lets people into this one event: nobody gets into a copy unasked. */
const LETS_IN = ["team", "teamInvitations", "delegations"];
/**
 * Every option starts switched on, except those in LETS_IN: "team" would start as false, an option
 * not in that list as true. A new option that admits people has to be added to LETS_IN, or it is
 * copied by default.
 */
const proposed = Object.fromEntries(Object.keys(COPY_OPTIONS).map((option) => [option, !LETS_IN.includes(option)]));

export function DuplicateEventDialog({ event, onClose }: { event: Event; onClose: () => void }) {
  const { t } = useTranslation("events");
  const goOn = useGoOn();
  const duplicate = useWrite({
    // The form's values are tidied only here: the name loses its outer spaces and both dates pass
    // through asClock, while copy goes out as the user set it.
    write: ({ displayName, startDate, endDate, copy }: DuplicateValues & { copy: typeof proposed }, attempt) => {
      const dates = { startDate: asClock(startDate), endDate: asClock(endDate) };
      return DUPLICATE_EVENT({ id: event.id, displayName: displayName.trim(), ...dates }, copy, attempt);
    },
    refreshes: { path: "events" },
    success: t("duplicateEvent.duplicated"),
    failure: t("duplicateEvent.failed"),
    onSuccess: (copy) => {
      trackPixelEvent("CreateEventSuccessful", { eventId: copy.id });
      form_helper_reset();
      // Without an id in the answer there is no details page to open, so the events list is the
      // fallback.
      return goOn(copy.id ? `/event/${copy.id}/details` : "/events");
    },
  });

  return (
    <FormDialog
      title={t("duplicateEvent.modalTitle")}
      submitLabel={t("duplicateEvent.duplicateButton")}
      cancelLabel={t("duplicateEvent.cancelButton")}
      actions={
        <output className="tw:text-sm tw:text-ink-soft">{duplicate.isPending && t("duplicateEvent.loading")}</output>
      }
      initialValues={{ ...proposedCopy(event), copy: proposed }}
      validate={(values) =>
        Object.fromEntries(Object.entries(duplicateProblems(values)).map(([name, key]) => [name, t(key)]))
      }
      onSubmit={duplicate}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <p className="tw:text-ink-soft">
            {sentences(t("duplicateEvent.description"), t("duplicateEvent.textsStay"))}
          </p>
          <TextField
            name="displayName"
            label={t("duplicateEvent.displayName")}
            maxLength={displayNameLength(event)}
            required
            isFirst
          />
          <FieldRow>
            <StartField values={values} patch={patch} />
            <DateField
              name="endDate"
              label={t("duplicateEvent.endDate")}
              withTime
              isEnd
              usualDay={values.startDate}
              required
            />
          </FieldRow>
          <div className="tw:flex tw:flex-wrap tw:gap-1.5">
            <h3 className="tw:w-full tw:text-sm tw:font-medium">{t("duplicateEvent.eventDetailsTitle")}</h3>
            {ALWAYS_COPIED.map((key) => (
              <Badge key={key} iconName="check" text={t(`duplicateEvent.${key}`)} />
            ))}
            <PayoutBadge event={event} />
          </div>
          <FieldRow className="tw:gap-y-2.5 tw:border-t tw:border-line tw:pt-4">
            {Object.entries(COPY_OPTIONS).map(([option, key]) => (
              <ToggleField key={option} name={`copy.${option}`} label={t(`duplicateEvent.${key}`)} />
            ))}
          </FieldRow>
        </>
      )}
    </FormDialog>
  );
}

/** Whom the copy's ticket money goes to, where that isn't the brand. A list may not say it of its events. */
function PayoutBadge({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  // The list's event stands in until the full one has loaded, so the badge may appear a moment
  // later.
  const { data: latest = event } = useEvent(event.id);
  const { flagPaymentDetails, accountName } = toPayoutValues(latest);
  if (!flagPaymentDetails) return null;
  return <Badge iconName="check" wrapText text={labelled(t("payoutDetails.title"), accountName)} />;
}

function StartField(props: { values: DuplicateValues; patch: (changes: Partial<DuplicateValues>) => void }) {
  const { values, patch } = props;
  const { t } = useTranslation("events");
  // Picking a start goes through datesWithStart, which needs these earlier dates beside the chosen
  // one; the result is patched into the form in one step.
  const earlier = useLastDates(values);
  return (
    <DateField
      isStart
      name="startDate"
      label={t("duplicateEvent.startDate")}
      withTime
      required
      onChange={(chosen) => patch(datesWithStart(earlier, chosen))}
    />
  );
}
