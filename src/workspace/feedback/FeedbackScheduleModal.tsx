/*
 * Picks when a survey goes out and how long it stays open, and shows how many people it would
 * reach. The estimate is fetched when the dialog opens and appears in the callout, on the submit
 * button and in the request. Times are kept as text on the event's clock throughout, with a "T"
 * inside the form and a space in what is sent, so the browser's timezone never comes into it.
 */
import { useQuery } from "@tanstack/react-query";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { DateField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { estimateQuery, type FeedbackOverview, type FeedbackSurvey } from "./feedback";
import { isOpenDays, OpenDaysField } from "./OpenDaysField";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";
import { useUsualSendTime } from "./useUsualSendTime";

/**
 * Days the survey stays open unless the user changes it; each opening of the dialog starts from
 * this.
 */
const USUAL_DAYS = 14;

/** "2027-01-06 10:00", however a clock's time is written. */
const toMinutes = (clock: string) => clock.slice(0, 16).replace("T", " ");

interface FeedbackScheduleModalProps {
  eventId: string;
  survey: FeedbackSurvey;
  overview: FeedbackOverview;
  onClose: () => void;
}

interface Values {
  /** On the event's clock, "2027-01-06T10:00:00". */
  sendAt: string;
  openDays: number | null;
}

export function FeedbackScheduleModal({ eventId, survey, overview, onClose }: FeedbackScheduleModalProps) {
  const { t, eventTimeLabel } = useFeedbackLabels();
  const { take } = useFeedbackMutations(eventId);
  const { isPending: isCounting, data } = useQuery(estimateQuery(eventId, survey.id));
  // Null covers three cases: still counting, a failed request and an answer without a number. "??"
  // keeps a real 0, which is then shown as a count.
  const estimate = data?.estimate ?? null;
  const usual = useUsualSendTime(overview);
  // The empty default keeps toMinutes working on a string when no start is known. No text sorts
  // before an empty one, so in that case no time is refused as too early.
  const { startDate = "", endDate } = usePlannedEvent();
  /** Until the event is over, whoever hasn't come may still do so. */
  const earliest = (survey.audience === "missed" && endDate) || startDate;

  // Pending is tested first, since the estimate is null then too and would read as unknown.
  function reach(): string {
    if (isCounting) return t("schedule.counting");
    return estimate === null ? t("schedule.reachUnknown") : t(`schedule.reach.${survey.audience}`, { count: estimate });
  }

  // Comparing dates as text works because both sides have the same year-first form, cut to the
  // minute. With the earliest time at "2027-01-06 10:00", a choice of 09:59 is refused and 10:00
  // itself is accepted. A survey that already has a send time starts from it, otherwise from the
  // usual one. Submitting is disabled for an empty time or invalid days, which is what lets
  // openDays be sent with "!".
  return (
    <FormDialog<Values>
      size="sm"
      title={t("schedule.title")}
      submitLabel={estimate === null ? t("schedule.confirm") : t("schedule.confirmCount", { count: estimate })}
      draftName={false}
      initialValues={{ sendAt: (survey.sendAtLocal || usual).replace(" ", "T"), openDays: USUAL_DAYS }}
      isSubmitDisabled={({ sendAt, openDays }) => !sendAt || !isOpenDays(openDays)}
      onSubmit={({ sendAt, openDays }) =>
        take({
          survey,
          step: "schedule",
          sent: { sendAtLocal: toMinutes(sendAt), openDays: openDays!, expectedCount: estimate },
        })
      }
      onClose={onClose}
    >
      <DateField
        withTime
        id="feedback-send-at"
        name="sendAt"
        label={t("schedule.when", { timezone: survey.timezone || overview.event.timezone })}
        hint={t("schedule.whenHelp", { time: eventTimeLabel(usual) })}
        required
        check={(sendAt) => toMinutes(sendAt) < toMinutes(earliest) && t("schedule.tooEarly")}
      />
      <OpenDaysField id="feedback-open-days" label={t("schedule.openDays")} />
      <Callout role="status">{reach()}</Callout>
      <p className="tw:text-ink-soft">
        {sentences(t("schedule.howItWorks"), survey.audience === "missed" && t("schedule.letInUnscanned"))}
      </p>
    </FormDialog>
  );
}
