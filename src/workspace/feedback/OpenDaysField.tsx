/*
 * Wraps the number field for a survey's open days, giving one and the same message whether the
 * entry is missing, unreadable or out of range.
 */
import { NumberField } from "@/kit/form/fields";
import { useFeedbackLabels } from "./useFeedbackLabels";

/**
 * Whole numbers from 1 to 60 pass, both ends included; 0, 61, 7.5 and null don't. A true result
 * also narrows the type to `number`.
 */
export const isOpenDays = (days: number | null): days is number =>
  days !== null && Number.isInteger(days) && days >= 1 && days <= 60;

/** For how long people can answer. */
export function OpenDaysField(props: { id: string; label: string; hint?: string }) {
  const { t } = useFeedbackLabels();
  const refusal = t("errors.open_days_invalid");
  return (
    <NumberField
      {...props}
      name="openDays"
      required={refusal}
      unreadable={refusal}
      check={(days) => !isOpenDays(days) && refusal}
    />
  );
}
