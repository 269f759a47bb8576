/*
 * Offers a minimum age, with "all ages" first and then 30 down to 1.
 */
import { useTranslation } from "react-i18next";
import { SelectField } from "./fields";

/**
 * Index 0 gives "30" and index 29 gives "1", so "0" is added separately.
 */
const AGES = Array.from({ length: 30 }, (_, index) => String(30 - index));

export function MinimumAgeField({ disabled }: { disabled?: boolean }) {
  const { t } = useTranslation("events");
  return (
    <SelectField
      name="minimumAge"
      label={t("eventForm.minimumAge")}
      placeholder={t("eventForm.selectMinimumAge")}
      options={[{ value: "0", label: t("eventForm.allAges") }, ...AGES.map((age) => ({ value: age, label: age }))]}
      disabled={disabled}
    />
  );
}
