/*
 * Asks for what accepting an application needs: a fee for an act, a start and a room for any other
 * kind. The same form serves an application that is already accepted, with other words and only
 * the fields for what hasn't been made yet. The values go to `onAccept` together with the
 * application; nothing is written here.
 */
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { shiftClock } from "@/kernel/format/wall-clock";
import { DateField, SelectField } from "@/kit/form/fields";
import { artists } from "@/artists/artists";
import { SameTimeNotice } from "@/artists/SameTimeNotice";
import { sentences } from "@/kit/values/sentences";
import { stages } from "@/artists/stages";
import { useCollection } from "@/workspace/useCollection";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { titleOf, type CfpApplication } from "./applications";
import type { AcceptValues } from "./useApplicationActions";

interface AcceptApplicationDialogProps {
  application: CfpApplication;
  /**
   * `FormDialog` gets the promise back from its `onSubmit`, so an implementation should settle it
   * only when the accepting is over.
   */
  onAccept: (accepted: { application: CfpApplication; values: AcceptValues }) => Promise<unknown>;
  onClose: () => void;
}

/** Accepts an application, or finishes what accepting it has left out. */
export function AcceptApplicationDialog({ application, onAccept, onClose }: AcceptApplicationDialogProps) {
  const { t, format } = useSectionLabels("eventApplications");
  const { currency: money, startDate } = usePlannedEvent();
  // Pounds are only the fallback for an event without a currency.
  const currency = money?.currency ?? "GBP";
  const rooms = useCollection(stages).rows;
  // The application is matched to artists by exact name, so another spelling finds nobody and two
  // artists of the same name are both taken. The check for a name keeps nameless artists from
  // matching an application without a speaker. The result feeds only the notice about clashing
  // times.
  const speakers = useCollection(artists).rows.filter(({ name }) => name && name === application.speakerName);
  // `made` tells what exists already: an `offerId` hides the fee, a `programmingItemId` hides
  // start and room.
  const { coSpeakers, kind, made, status, missing } = application;
  const name = titleOf(application);
  const isAccepted = status === "accepted";
  // Without it, nothing would be finished.
  const isAllThatIsMissing = isAccepted && missing.length === 1;
  // With a single thing missing, the fee or start shown is required and loses its hint; otherwise
  // both may stay empty. The notice reckons with 30 minutes where no duration was requested, so a
  // start at 14:00 ends at 14:30. It goes away during submission.
  return (
    <FormDialog<AcceptValues>
      size="sm"
      title={t(isAccepted ? "accept.finishTitle" : "accept.title", { name })}
      submitLabel={t(isAccepted ? "made.finish" : "accept.confirm")}
      draftName={`accept ${application.id}`}
      initialValues={{ feeCents: null, startsAt: "", venueId: "" }}
      restsOn={status}
      onSubmit={(values) => onAccept({ application, values })}
      onClose={onClose}
    >
      {({ values, isSubmitting }) => (
        <>
          <p>{isAccepted ? t("accept.finishBody") : sentences(t("accept.body"), t("move.toTell"))}</p>
          {!isAccepted && coSpeakers.length > 0 && <p>{t("accept.coSpeakers", { names: format.and(coSpeakers) })}</p>}
          {kind === "act" && !made.offerId && (
            <MoneyField
              name="feeCents"
              label={t("accept.fee")}
              hint={!isAllThatIsMissing && t("accept.feeHint")}
              currency={currency}
              required={isAllThatIsMissing}
            />
          )}
          {kind !== "act" && !made.programmingItemId && (
            <>
              <DateField
                withTime
                usualDay={startDate}
                name="startsAt"
                label={t("accept.startsAt")}
                hint={!isAllThatIsMissing && t("accept.startsAtHint")}
                required={isAllThatIsMissing}
              />
              <SelectField
                name="venueId"
                label={t("accept.room")}
                isClearable
                options={rooms.map(({ id, name: label }) => ({ value: id, label }))}
              />
              {!isSubmitting && (
                <SameTimeNotice
                  plan={{
                    place: rooms.find(({ id }) => id === values.venueId)?.name ?? "",
                    people: speakers.map(({ id }) => id),
                    startAt: values.startsAt ?? "",
                    endAt: shiftClock(values.startsAt ?? "", { minutes: application.requestedDurationMinutes ?? 30 }),
                  }}
                />
              )}
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
