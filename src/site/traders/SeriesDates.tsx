/*
 * Lets an organiser choose which other dates of a series traders can apply for in one go. The form
 * starts from the full trader settings but submits just the chosen dates and the version they are
 * based on.
 */
import { parse } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { CheckboxGroupField } from "@/kit/form/fields";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { MOST_SERIES_DATES, TraderSettings, useTraderSetupActions, type TraderSetup } from "../trader-setup";
import { useTraderLabels } from "../useTraderLabels";

interface SeriesDatesProps {
  eventId: string;
  setup: TraderSetup;
}

/** The other dates of the series that businesses can apply for at the same time. */
export function SeriesDates({ eventId, setup: { settings, seriesCandidates } }: SeriesDatesProps) {
  const { t, day } = useTraderLabels();
  const { updateSettings } = useTraderSetupActions(eventId);
  // Dates chosen earlier keep the form on screen even when there are no candidates left.
  if (!seriesCandidates.length && !settings.seriesEventIds.length) return null;
  // A stored copy of the form is parsed with the settings schema before its values are used. The
  // limit is one below `MOST_SERIES_DATES`, as these dates come on top of the event itself: with a
  // limit of 5, the fourth choice disables the remaining boxes. Ticked boxes stay enabled, so a
  // choice can still be undone.
  return (
    <Form
      aria-label={t("series.setupTitle")}
      draftPlace={`trader-series/${eventId}`}
      initialValues={settings}
      valuesOf={(copy) => parse(TraderSettings, copy)}
      onSubmit={({ version, seriesEventIds }) => updateSettings({ version, seriesEventIds })}
    >
      {({ values: { seriesEventIds: chosen }, isDirty }) => (
        <>
          <div>
            <SectionTitle level={3} title={t("series.setupTitle")} className="tw:text-base" />
            <p className="tw:text-ink-soft">{t("series.setupHint")}</p>
          </div>
          <div className="tw:max-h-60 tw:overflow-y-auto">
            <CheckboxGroupField
              name="seriesEventIds"
              options={seriesCandidates.map(({ eventId: value, date, name }) => ({
                value,
                label: [day(date), name].filter(Boolean).join(" · "),
                disabled: !chosen.includes(value) && chosen.length >= MOST_SERIES_DATES - 1,
              }))}
            />
          </div>
          <SubmitButton variant="tertiary" disabled={!isDirty}>
            {t("series.save")}
          </SubmitButton>
        </>
      )}
    </Form>
  );
}
