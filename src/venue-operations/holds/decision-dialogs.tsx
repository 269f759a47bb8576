/*
 * Asks for what has to be settled before a hold is confirmed or challenged, then sends it through
 * decide. Both dialogs take the hold as the caller saw it and render a VenueFormDialog, whose
 * submit runs a venue write. Confirming also looks at the calendar for the hold's days, to warn
 * about a taken space and to ask about other holds.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { RadioField, SelectField } from "@/kit/form/fields";
import { sentences } from "@/kit/values/sentences";
import { calendarQuery, hasOtherHolds } from "../calendar/calendar-items";
import { SpaceTakenNotice } from "../calendar/SpaceTakenNotice";
import { lastDayOf, type VenueHold } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { VenueEventField } from "../work/VenueEventPicker";
import { decide } from "./holds";
import { useHoldTexts } from "./useHoldTexts";

/**
 * The hold must be given: its id addresses the decision and its dates and names fill the texts.
 */
interface DecisionProps {
  hold: VenueHold;
  onClose: () => void;
}

export function ConfirmHoldDialog({ hold, onClose }: DecisionProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "holds" });
  const { brandId } = useVenueWork();
  const names = useHoldTexts().namesOf(hold);
  // Covers just the days of this hold, with lastDayOf supplying the end. The question about other
  // holds appears once this has loaded and finds some; until then the initial "keep" stands.
  const { data: calendar } = useQuery(calendarQuery(brandId, hold.startsOn, lastDayOf(hold)));
  // The object from the form becomes the body of the request, so its field names are what the
  // server gets.
  const confirm = useVenueWrite({
    write: (values: object, attempt) => decide(brandId, hold, "confirm", values, attempt),
    success: t("confirmed"),
  });
  // otherHolds is sent even if the user left it alone, and what is in changes is spread after it.
  // A blank eventId becomes null for the notice, which is the form's way of saying that no event
  // is chosen.
  return (
    <VenueFormDialog
      title={t("decision.confirm.title", names)}
      submitLabel={t("decision.confirm.action")}
      draftName={false}
      initialValues={{ otherHolds: "keep", eventId: hold.eventId ?? "" }}
      onSubmit={({ otherHolds }, { changes }) => confirm({ otherHolds, ...changes })}
      onClose={onClose}
    >
      {({ values: { eventId } }) => (
        <>
          <p>{t("decision.confirm.explain", names)}</p>
          <SpaceTakenNotice
            isOpen
            {...hold}
            brandId={brandId}
            firstDay={hold.startsOn}
            lastDay={hold.endsOn}
            name={hold.holdFor}
            eventId={eventId || null}
            holdId={hold.id}
          />
          {calendar && hasOtherHolds(calendar, hold) && (
            <RadioField
              name="otherHolds"
              label={t("decision.confirm.lowerHoldsLabel")}
              options={(["keep", "release"] as const).map((value) => ({
                value,
                label: t(`decision.confirm.${value}`),
                description: t(`decision.confirm.${value}Hint`),
              }))}
            />
          )}
          <VenueEventField name="eventId" label={t("decision.confirm.event")} hint={t("decision.confirm.eventHint")} />
        </>
      )}
    </VenueFormDialog>
  );
}

/**
 * The initial 48 below has to be one of these, or the select would open without a matching option.
 */
const HOURS = [24, 48, 72];

/**
 * Picks the time that the challenged side gets to answer. The values go on as they are, so an
 * untouched form sends { hours: 48 }.
 */
export function ChallengeHoldDialog({ hold, onClose }: DecisionProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "holds" });
  const { brandId } = useVenueWork();
  const challenge = useVenueWrite({
    write: (values: object, attempt) => decide(brandId, hold, "challenge", values, attempt),
    success: t("challenged"),
  });
  return (
    <VenueFormDialog
      size="sm"
      title={t("decision.challenge.title")}
      submitLabel={t("decision.challenge.action")}
      draftName={false}
      initialValues={{ hours: 48 }}
      onSubmit={challenge}
      onClose={onClose}
    >
      <p>{sentences(t("decision.challenge.explain", useHoldTexts().namesOf(hold)), t("decision.challenge.tell"))}</p>
      <SelectField
        name="hours"
        label={t("decision.challenge.deadline")}
        required
        options={HOURS.map((count) => ({ value: count, label: t("decision.challenge.hours", { count }) }))}
      />
    </VenueFormDialog>
  );
}
