/*
 * Lets the user choose between paying at once and paying on a day, as fields that write into the
 * surrounding form. Going back to "now" empties `payOn`, so a day chosen earlier is not sent along
 * unseen. The date field, with its limits and its check, is there only while "date" is chosen.
 */
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { DateField, RadioField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { isPayOnDay, payOnLimits } from "../payment-rules";

export interface WhenToPay {
  when: "now" | "date";
  payOn: string;
}

/** The values `when` and `payOn` of the form around it. */
export function WhenToPayField({ walkthroughId }: { walkthroughId?: string }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "send" });
  const form = useForm<WhenToPay>();
  // A batch may have waited for its approval until after its day.
  const tellIfPast = useEffectEvent(() => form.values.payOn && form.touch("payOn"));
  // Runs once after mounting. The list can stay empty because an effect event reads the current
  // form values; later changes of the day do not run it again.
  useEffect(() => void tellIfPast(), []);
  return (
    <div className="tw:flex tw:flex-col tw:gap-3" data-walkthrough={walkthroughId}>
      <RadioField
        name="when"
        groupName="when-to-pay"
        label={t("whenLabel")}
        onChange={(when) => when === "now" && form.set("payOn", "")}
        options={[
          { value: "now", label: t("now"), description: t("nowHint") },
          { value: "date", label: t("onDate"), description: t("onDateHint") },
        ]}
      />
      {form.values.when === "date" && (
        <DateField
          name="payOn"
          className="tw:sm:max-w-64"
          label={t("dateLabel")}
          placeholder={t("datePlaceholder")}
          required={t("dateRequired")}
          check={(day) => !isPayOnDay(day) && t("dateInvalid")}
          {...payOnLimits()}
        />
      )}
    </div>
  );
}
