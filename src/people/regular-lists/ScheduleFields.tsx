/*
 * Draws the inputs for a schedule inside a form that its caller provides, and neither keeps state
 * nor submits anything itself. The draft comes from the surrounding form through `useForm`, while
 * the people to choose from come from the lists passed in. With nobody to choose, the hint under
 * the recipients says so, and otherwise it speaks of personal data only where `hasPeoplesNames` is
 * set.
 */
import { useTranslation } from "react-i18next";
import { memberOptions } from "@/kernel/pickers/told-apart";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, MultiSelectField, SelectField, TimeField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import type { RegularLists, ScheduleDraft } from "./regular-lists";

/** When a list goes out, and to whom. */
export function ScheduleFields({ lists: { people, hasPeoplesNames } }: { lists: RegularLists }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  // Read for the frequency alone. On "daily" the weekday input is gone, and `bodyOf` sends null
  // whatever weekday the draft still holds.
  const { values } = useForm<ScheduleDraft>();
  return (
    <>
      <FieldRow className="tw:sm:grid-cols-3">
        <SelectField
          name="frequency"
          label={t("howOften")}
          options={(["weekly", "daily"] as const).map((value) => ({ value, label: t(value) }))}
          required
        />
        {values.frequency === "weekly" && (
          <SelectField
            name="weekday"
            label={t("weekday")}
            options={[1, 2, 3, 4, 5, 6, 7].map((value) => ({ value, label: t(`weekdays.${value}`) }))}
            required
          />
        )}
        <TimeField name="time" label={t("time")} required />
      </FieldRow>
      <MultiSelectField
        name="recipientIds"
        label={t("who")}
        hint={people.length ? hasPeoplesNames && t("whoPersonal") : t("nobodyEligible")}
        options={memberOptions(people)}
        required={t("whoRequired")}
      />
      <CheckboxField name="includeContacts" label={t("includeContacts")} />
    </>
  );
}
