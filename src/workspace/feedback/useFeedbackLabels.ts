import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { FeedbackQuestion } from "./feedback";

type Worded = Pick<FeedbackQuestion, "standard" | "label">;

/** The words of a survey about the event of this name. */
export function useFeedbackLabels(eventName = "") {
  const { t } = useTranslation("eventFeedback");
  const format = useFormat();
  return {
    t,
    format,
    /** An average of stars. */
    score: (value: number): string => format.number(value, { minimumFractionDigits: 1, maximumFractionDigits: 1 }),
    dateTimeLabel: (at: string | null): string => format.shortMoment(at, { fallback: "" }),
    /** A time on the event's clock, as written. */
    eventTimeLabel: (local: string): string => format.shortVenueTime(local, { fallback: local }),
    questionLabel: ({ label, standard }: Worded): string =>
      label.trim() || t(`standardQuestions.${standard ?? "custom"}`, { event: eventName || t("thisEvent") }),
    optionLabel: ({ standard }: Worded, { key, label }: FeedbackQuestion["options"][number]): string =>
      label.trim() || t(`standardOptions.${standard ?? "custom"}.${key}`),
  };
}
