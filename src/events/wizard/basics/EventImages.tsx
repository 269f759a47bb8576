/*
 * Shows the poster beside two switches that decide which further image fields appear. The two work
 * in opposite directions: the background field shows while its switch is off, the logo field while
 * its switch is on. Uploads and switches share the event form's state, and the poster is kept
 * under the description's language.
 */
import { useTranslation } from "react-i18next";
import { Toggle } from "@/kit/inputs/Toggle";
import { PosterFields } from "../../form/artwork-fields";
import { ImageField } from "../../form/fields";
import { useEventFields } from "../../form/useEventFields";
import type { EventWizardValues } from "../wizard-values";

export function EventImages() {
  const { t } = useTranslation("events");
  const { values, updateField } = useEventFields<EventWizardValues>();
  // A switch writes its own flag and leaves the image's value alone, so hiding a field is not what
  // clears it. What counts is the flag at saving: toEventPayload sends an empty string for an
  // image whose field is hidden.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5 tw:sm:flex-row">
      <PosterFields
        language={values.descriptionLanguage}
        errorName="imageURLs"
        accept="image/*"
        label={t("wizard.basics.poster")}
        title={t("wizard.basics.uploadPoster")}
        subLabel="1200 × 1600"
        placeholderIcon="ticket"
        className="tw:w-45"
      />
      <div className="tw:flex tw:min-w-0 tw:flex-1 tw:flex-col tw:gap-4">
        <Toggle
          id="auto-background-toggle"
          onText={t("wizard.basics.autoBackground")}
          checked={values.autoBackground}
          onChange={(_, isOn) => updateField("autoBackground", isOn)}
        />
        {!values.autoBackground && (
          <ImageField
            name="backgroundURL"
            accept="image/*"
            label={t("wizard.basics.addBackgroundImage")}
            subLabel={t("wizard.basics.backgroundImageSubLabel")}
          />
        )}
        <Toggle
          id="transparent-logo-toggle"
          onText={t("wizard.basics.transparentLogo")}
          checked={values.transparentLogo}
          onChange={(_, isOn) => updateField("transparentLogo", isOn)}
        />
        {values.transparentLogo && (
          <ImageField
            name="titleReplacementImage"
            accept="image/png,image/svg+xml"
            label={t("wizard.basics.uploadTransparentLogo")}
            subLabel={t("wizard.basics.transparentLogoSubLabel")}
          />
        )}
      </div>
    </div>
  );
}
