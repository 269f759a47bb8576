import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { RichTextArea } from "@/kernel/uploads/RichTextArea";
import { daysMoved } from "@/kernel/format/wall-clock";
import { eventWizardBasicsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { FieldRow } from "@/kit/form/Field";
import { eventTypeOptions } from "../../event-types";
import { EndDateField } from "../../form/EndDateField";
import { EventSlugField } from "../../form/EventSlugField";
import { chosenKeys, type DateValues } from "../../form/field-rules";
import { DateField, SelectField } from "../../form/fields";
import { useIsVlDomain } from "../../form/form-config";
import { DEFAULT_LANGUAGE, languageLabel, languageOptions, languagesOf } from "../../form/languages";
import { MinimumAgeField } from "../../form/MinimumAgeField";
import { EventVenue } from "../../form/venue/EventVenue";
import { useLastDates } from "../../form/useLastDate";
import { lastsSeveralDays } from "../../form/wall-clock";
import { TimezoneField } from "../../form/zone-and-currency";
import { daysOfMove, withEntry, withTimesMoved, withTimesOf, type EventDates, type WizardRows } from "../rows/rows";
import { RailItem, StepRail } from "../StepRail";
import { findEventTemplate } from "../templates/catalogue";
import { useCommunityTemplates } from "../templates/template-service";
import { followLength } from "../templates/template-values";
import { useWizardFields } from "../wizard-form";
import { BrandField } from "./BrandField";
import { chooseStart } from "./event-times";
import { EventImages } from "./EventImages";
import { EventNameField } from "./EventNameField";

interface Props {
  brand?: Brand;
  rows: WizardRows;
  isShown: boolean;
}

export function BasicsStep({ brand, rows, isShown }: Props) {
  const { t } = useTranslation("events");
  const { values, updateField, updateFields } = useWizardFields();
  const isVlDomain = useIsVlDomain();
  const language = values.descriptionLanguage;
  const placeholder = t("newEvent.selectDateTime");
  useWalkthrough(eventWizardBasicsWalkthrough, { enabled: isShown });
  const earlier = { ...values, ...useLastDates(values, !isShown) };
  const template = findEventTemplate(values.createdFrom?.templateId ?? "", useCommunityTemplates().data);

  /** The dates and the tickets before the event last moved, and by how many days the tickets have followed since. */
  const [before, setBefore] = useState<WizardRows & EventDates & { days: number }>();
  if (before && !isShown) setBefore(undefined);

  function changeDates(dates: Partial<DateValues>) {
    const { startDate, endDate } = earlier;
    const now = { startDate, endDate, ...dates };
    // Whoever clears a date is about to choose another.
    if (!now.startDate || !now.endDate) return updateFields(dates);
    const moved = daysMoved(startDate, now.startDate);
    const isMove = !!moved && moved === daysMoved(endDate, now.endDate);
    const first = before && !isMove ? before : { ...rows, startDate, endDate, days: 0 };
    const days = daysOfMove(first, now);
    const isForSeveralDays = lastsSeveralDays(now);
    const isOtherLength = isForSeveralDays !== lastsSeveralDays(earlier);
    const follow = (kind: "tickets" | "tableTypes") => {
      const moved = withTimesMoved(withTimesOf(first[kind], rows[kind]), days, first);
      return isOtherLength ? moved.map((row) => withEntry(row, isForSeveralDays)) : moved;
    };
    setBefore({ ...first, days });
    const changes = {
      ...dates,
      ...((isOtherLength || days !== first.days) && { tickets: follow("tickets"), tableTypes: follow("tableTypes") }),
    };
    updateFields({ ...changes, ...followLength({ ...values, ...changes }, t, template) });
  }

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
        <FieldRow>
          <DateField
            isStart
            name="startDate"
            label={t("dates.startDate")}
            placeholder={placeholder}
            required
            onChange={(chosen, isDayOnly) => changeDates(chooseStart(earlier, chosen, { isDayOnly, isVlDomain }))}
          />
          <EndDateField label={t("dates.endDate")} placeholder={placeholder} onChange={changeDates} />
        </FieldRow>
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
