/*
 * Renders the selling terms of a new event as rail items: referral rewards, the sales period,
 * anti-scalping switches and the handling of the booking fee. The input lives in the wizard's
 * shared form, read and written through useWizardFields, so it outlasts this step, which
 * WizardSteps unmounts as soon as another step is chosen. The two date fields are tied to the form
 * by name, while the switch, the anti-scalping block and the radio group are handed their values
 * and change handlers here.
 */
import { useTranslation } from "react-i18next";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { eventWizardEssentialsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AntiScalpingSwitches } from "@/tickets/page/options/AntiScalpingSwitches";
import { FieldRow } from "@/kit/form/Field";
import { DateField } from "../form/fields";
import { useSalesEndHint } from "../useSalesEndHint";
import { FeeExample } from "./FeeExample";
import { RailItem, StepRail } from "./StepRail";
import { useWizardFields } from "./wizard-form";
import { switchesOf } from "./wizard-values";

/** How the event sells. Every setting has a sound default, so the step can be passed as it stands. */
export function EssentialsStep() {
  const { t } = useTranslation("events");
  // The form stores referral as a "disable" flag, but the switch asks the positive question, so it
  // is negated both ways: switching on writes false to flagDisableReferral, and a stored true
  // shows as off.
  const { values, updateField, updateFields } = useWizardFields();
  // Takes the form's other values besides the end date, so the hint is worked out anew when any of
  // them changes.
  const salesEndHint = useSalesEndHint(values.salesEndDate, values);
  // Needs no `enabled` option, unlike the basics step: this component is mounted only while its
  // step is on screen.
  useWalkthrough(eventWizardEssentialsWalkthrough);

  return (
    <StepRail>
      <RailItem label={t("wizard.essentials.rewards")} anchor="wizard-essentials-rewards">
        <SwitchField
          label={t("wizard.essentials.rewardSharing")}
          description={t("wizard.essentials.rewardSharingText")}
          checked={!values.flagDisableReferral}
          onChange={(_, isOn) => updateField("flagDisableReferral", !isOn)}
        />
      </RailItem>
      <RailItem label={t("wizard.essentials.sales")} anchor="wizard-essentials-sales">
        <FieldRow>
          <DateField
            name="salesStartDate"
            label={t("wizard.essentials.salesStart")}
            placeholder={t("wizard.essentials.salesStartDefault")}
          />
          <DateField
            isEnd
            wholeEnd={values.endDate}
            name="salesEndDate"
            label={t("wizard.essentials.salesEnd")}
            hint={salesEndHint}
            placeholder={t("wizard.essentials.salesEndDefault")}
          />
        </FieldRow>
      </RailItem>
      <RailItem label={t("wizard.essentials.antiScalping")} anchor="wizard-essentials-anti-scalping">
        <AntiScalpingSwitches settings={switchesOf(values)} onChange={updateFields} />
      </RailItem>
      <RailItem
        label={t("eventTickets.bookingFeesTitle")}
        hint={t("eventTickets.bookingFeeNote")}
        anchor="wizard-essentials-fees"
      >
        <TwRadioGroupField
          label={t("eventTickets.fees.question")}
          groups={(["forward", "absorbed"] as const).map((value) => ({
            value,
            label: t(`eventTickets.fees.${value}`),
            description: t(`eventTickets.fees.${value}Text`),
          }))}
          value={values.bookingFeeType}
          onChange={(type) => updateField("bookingFeeType", type)}
        />
        <FeeExample />
      </RailItem>
    </StepRail>
  );
}
