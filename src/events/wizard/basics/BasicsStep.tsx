/*
 * Renders the wizard's first questions about an event: name, brand, dates, type, venue,
 * description, images and link. Input goes to the shared form, either by field name or through
 * updateField. Unlike the other steps, this one stays mounted after its first showing, so uploads
 * or an address search begun here can finish behind later steps; `isShown` tells the parts that
 * need it whether they are on screen.
 */
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { RichTextArea } from "@/kernel/uploads/RichTextArea";
import { eventWizardBasicsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { FieldRow } from "@/kit/form/Field";
import { eventTypeOptions } from "../../event-types";
import { EventSlugField } from "../../form/EventSlugField";
import { chosenKeys } from "../../form/field-rules";
import { SelectField } from "../../form/fields";
import { DEFAULT_LANGUAGE, languageLabel, languageOptions, languagesOf } from "../../form/languages";
import { MinimumAgeField } from "../../form/MinimumAgeField";
import { EventVenue } from "../../form/venue/EventVenue";
import { TimezoneField } from "../../form/zone-and-currency";
import type { WizardRows } from "../rows/rows";
import { RailItem, StepRail } from "../StepRail";
import { findEventTemplate } from "../templates/catalogue";
import { useCommunityTemplates } from "../templates/template-service";
import { useWizardFields } from "../wizard-form";
import { BrandField } from "./BrandField";
import { EventImages } from "./EventImages";
import { EventNameField } from "./EventNameField";
import { WizardDates } from "./WizardDates";

interface Props {
  /**
   * May be undefined, for instance while the brand is loading or before one is chosen; the venue
   * fields are handed it as it is.
   */
  brand?: Brand;
  /**
   * The same rows that the tickets step edits, passed to the dates here.
   */
  rows: WizardRows;
  /**
   * False while another step or the template's questions are in front, although the component is
   * still mounted.
   */
  isShown: boolean;
}

export function BasicsStep({ brand, rows, isShown }: Props) {
  const { t } = useTranslation("events");
  const { values, updateField } = useWizardFields();
  // Selects which text the editor shows. The editor is keyed by it, so a change of language mounts
  // a new one with that language's text. Edits are merged into the map: with { de: "Hallo" }
  // stored and "fr" chosen, typing "Salut" gives { de: "Hallo", fr: "Salut" }.
  const language = values.descriptionLanguage;
  // Being mounted doesn't mean being visible here, so without this condition the tour could run
  // for fields that are hidden.
  useWalkthrough(eventWizardBasicsWalkthrough, { enabled: isShown });
  // Goes by createdFrom, the template recorded in the form's values, and not by start.choice,
  // which EventWizard uses for the template's questions. A form without one looks up an empty id.
  const template = findEventTemplate(values.createdFrom?.templateId ?? "", useCommunityTemplates().data);

  // The event type is kept as a map of flags, but one can be chosen here: picking another replaces
  // the whole map, so { concert: true } becomes { festival: true }. The language hint appears for
  // a language other than the default one, if the default has no description, or if this language
  // has an image and the default has none.
  return (
    <StepRail>
      <RailItem label={t("wizard.basics.name")} anchor="wizard-basics-form">
        <EventNameField />
      </RailItem>
      <RailItem label={t("wizard.basics.brand")}>
        <FieldRow>
          <BrandField />
        </FieldRow>
      </RailItem>
      <RailItem label={t("wizard.basics.when")} hint={t("wizard.basics.whenHint")} anchor="wizard-basics-time">
        <WizardDates rows={rows} template={template} required isShown={isShown} />
      </RailItem>
      <RailItem label={t("wizard.basics.what")} anchor="wizard-basics-type">
        <FieldRow>
          <SelectField
            name="eventType"
            label={t("eventForm.eventType")}
            options={eventTypeOptions(t)}
            value={chosenKeys(values.eventType)[0] ?? ""}
            required
            isSearchable
            onChange={(type) => updateField("eventType", { [type]: true })}
          />
          <MinimumAgeField />
        </FieldRow>
      </RailItem>
      <RailItem label={t("wizard.basics.where")} anchor="wizard-basics-venue">
        <EventVenue isNew brand={brand} />
        <FieldRow>
          <TimezoneField />
        </FieldRow>
      </RailItem>
      <RailItem label={t("wizard.basics.about")} hint={t("wizard.basics.optional")} anchor="wizard-basics-description">
        <FieldRow>
          <SelectField
            name="descriptionLanguage"
            label={t("wizard.basics.language")}
            options={languageOptions(languagesOf(values.descriptions, values.imageURLs), t)}
            hint={
              language !== DEFAULT_LANGUAGE &&
              (!values.descriptions[DEFAULT_LANGUAGE] ||
                (values.imageURLs[language] && !values.imageURLs[DEFAULT_LANGUAGE])) &&
              t("wizard.basics.languageHint", { language: languageLabel(DEFAULT_LANGUAGE, t) })
            }
          />
        </FieldRow>
        <RichTextArea
          key={language}
          id="description"
          label={t("wizard.basics.description")}
          height={180}
          value={values.descriptions[language] ?? ""}
          onChange={(text) => updateField("descriptions", { ...values.descriptions, [language]: text })}
        />
      </RailItem>
      <RailItem label={t("wizard.basics.images")} hint={t("wizard.basics.optional")}>
        <EventImages />
      </RailItem>
      <RailItem label={t("wizard.basics.link")} hint={t("wizard.basics.linkHint")}>
        <EventSlugField />
      </RailItem>
    </StepRail>
  );
}
