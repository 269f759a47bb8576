/*
 * Shows the two cards for how an online event is streamed and whether it takes donations. Both
 * read the current form values and show only the fields that fit the choices made so far: the
 * provider decides which stream fields appear, and the donation type decides how amounts are
 * entered. Changes go back into the same form values, which makes the next fields appear at once.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { readMajorAmount } from "@/kernel/format/typed-amount";
import { useFormat } from "@/kernel/format/useFormat";
import { FormControl } from "@/kit/form/FormControl";
import { FormField } from "@/kit/form/FormField";
import { splitFigures } from "@/kit/inputs/add-tags";
import { TagsInput } from "@/kit/inputs/TagsInput";
import { Textarea } from "@/kit/inputs/Textarea";
import { Toggle } from "@/kit/inputs/Toggle";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { sentenceGap } from "@/kit/values/sentences";
import { ImageField, SelectField, ToggleField } from "../../form/fields";
import { formatRowPrice } from "../../wizard/rows/row-texts";
import { useEventFields } from "../../form/useEventFields";
import type { DetailsValues } from "../details-values";
import { FormCard } from "./FormCard";

/**
 * Each value is stored in the form and is also the last part of a text key under providers, so a
 * new entry needs its text too.
 */
const PROVIDERS = ["zoom", "twitch", "facebook", "youtube", "other"];

export function HostingCard() {
  const { t } = useTranslation("events", { keyPrefix: "onlineEventForm" });
  const { provider } = useEventFields<DetailsValues>().values;
  const options = PROVIDERS.map((value) => ({ value, label: t(`providers.${value}`) }));
  // Zoom asks for an address and an optional password; every other provider asks for a code to
  // embed instead. Without a provider neither shows. The label of the code names the provider,
  // except for "other", which has no name worth showing. The walkthrough's name is the one that
  // the venue card uses for events at a place.
  return (
    <FormCard name="hosting" data-walkthrough="event-edit-venue">
      <FieldRow>
        <SelectField name="provider" label={t("hostedOn")} options={options} />
      </FieldRow>
      {provider === "zoom" && (
        <FieldRow>
          <TextField name="meetingUrl" label={t("zoomMeetingUrl")} placeholder="https://" />
          <TextField name="meetingPassword" label={t("meetingPasswordOptional")} />
        </FieldRow>
      )}
      {provider && provider !== "zoom" && (
        <FormField
          name="streamCode"
          label={
            provider === "other"
              ? t("embedCode")
              : t("providerStreamCodeLabel", { provider: t(`providers.${provider}`) })
          }
        >
          {({ field }) => <Textarea {...field} rows={3} spellCheck={false} placeholder={t("streamEmbedPlaceholder")} />}
        </FormField>
      )}
      <ImageField name="preEventImage" label={t("preEventContentPlaceholderType")} subLabel={t("addImageOptional")} />
    </FormCard>
  );
}

export function OnlineSettingsCard() {
  const { t } = useTranslation("events");
  // Needed only for the link to the settings page at the bottom.
  const { id } = useOpenEvent();
  const format = useFormat();
  const { values, updateField, errorOf } = useEventFields<DetailsValues>();
  // Falls back to an empty string while the form has no currency, because the amount fields and
  // readers below are given a string.
  const currency = values.currency?.currency ?? "";
  // Two switches that behave like radio buttons, since both are drawn from the one donationType.
  // With "choice" on, switching "fixed" on turns "choice" off in the same update. Switching off
  // the one that is on stores null, and then neither the minimum nor the list of amounts shows.
  const choice = (type: "choice" | "fixed", label: string) => (
    <Toggle
      onText={t(label)}
      checked={values.donationType === type}
      className="tw:self-start"
      onChange={(_, isOn) => updateField("donationType", isOn ? type : null)}
    />
  );
  // Fixed amounts are read in the user's own number format, but kept in the form that the "en"
  // reader gives back unchanged. A text that can't be read is kept as typed, only trimmed, so that
  // the check can refuse it. "12.50" passes and is shown as £12.50 for a pound event. "10.000"
  // would pass Number as 10, so the comparison with its own reading is what stops it. Zero and
  // negative amounts fail the first test.
  return (
    <FormCard name="settings">
      <ToggleField name="flagDonation" label={t("onlineEventForm.allowDonation")} />
      {values.flagDonation && (
        <div className="tw:flex tw:max-w-md tw:flex-col tw:gap-4 tw:pl-11.5">
          <FormControl data-field-name="donationType" error={errorOf("donationType")} className="tw:gap-3">
            {choice("choice", "onlineEventForm.amountOfUsersChoice")}
            {choice("fixed", "onlineEventForm.fixedAmounts")}
          </FormControl>
          {values.donationType === "choice" && (
            <FigureTextField name="minAmount" label={t("onlineEventForm.minimumAmountOptional")} currency={currency} />
          )}
          {values.donationType === "fixed" && (
            <FormControl data-field-name="amountOptions" error={errorOf("amountOptions")}>
              <TagsInput
                aria-label={t("onlineEventForm.fixedAmounts")}
                placeholder={t("onlineEventForm.addAnAmount")}
                value={values.amountOptions}
                addOnBlur
                split={splitFigures}
                normalizeTag={(text) => readMajorAmount(text, currency, format.locale) ?? text.trim()}
                // What couldn't be read stands as it was typed: "10.000" isn't ten.
                validateTag={(amount) =>
                  Number(amount) > 0 && readMajorAmount(amount, currency, "en") === amount
                    ? null
                    : t("validation.amountInvalid")
                }
                renderTag={(amount) => formatRowPrice(amount, currency, format)}
                onChange={(amounts) => updateField("amountOptions", amounts)}
              />
            </FormControl>
          )}
        </div>
      )}
      <p className="tw:text-sm tw:text-ink-soft">
        {t("onlineEventForm.settingsMovedToTab")}
        {sentenceGap()}
        <Link to={`/event/${id}/settings`} className="tw:text-accent tw:underline">
          {t("onlineEventForm.manageGlobalSettings")}
        </Link>
      </p>
    </FormCard>
  );
}
