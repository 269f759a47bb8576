/*
 * Loads an event's travel settings and lets a user change what the website offers, at which
 * markups and for which default dates. The section shows loading and failure, and the form is
 * mounted once there are settings to fill it. The airports are a list in the settings but one text
 * in the form, so they are converted on the way in and back again on submit, when just the changes
 * are saved under the lock version. The rarer fields lie in a fold, which opens by itself when the
 * dates don't fit the event.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useEvent } from "@/kernel/events/event-query";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { onReveal } from "@/kit/browser/reveal";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Fold } from "@/kit/layout/Fold";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { PanelProps } from "../editor/panels";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Part } from "@/kit/layout/Part";
import {
  missesEvent,
  readAirportCodes,
  saveTravelSettings,
  TravelSettings,
  travelSettingsQuery,
} from "./travel-settings";

/**
 * Each name is a form field and a translation key, and with "Available" added also the setting
 * that tells whether the offer can be had: "hotels" goes with `hotelsAvailable`.
 */
const OFFERS = ["hotels", "flights", "experiences"] as const;
/**
 * Field names of the form on the left, translation keys of their labels on the right.
 */
const DATES = {
  defaultCheckIn: "default_check_in",
  defaultCheckOut: "default_check_out",
  defaultOutboundDate: "default_outbound_date",
  defaultReturnDate: "default_return_date",
} as const;
/**
 * With "Markup" added these give the field names, as in `fareMarkup`. The hotel markup isn't among
 * them, because it is a plain percentage without a choice of kind.
 */
const MARKUPS = ["fare", "seats", "bags"] as const;
/**
 * Holds for each markup given in percent, the hotel's too. Fixed amounts are limited by
 * `mostFixedMarkup` from the settings instead.
 */
const MOST_PERCENT = 20;

/**
 * The list ["BRS", "LHR"] becomes the text "BRS, LHR"; readAirportCodes goes the other way.
 */
const toValues = ({ arrivalAirports, ...settings }: TravelSettings) => ({
  ...settings,
  airports: arrivalAirports.join(", "),
});

interface TravelSettingsSectionProps extends Pick<PanelProps, "onUnsaved" | "onBusy"> {
  eventId: string;
}

/** What travel an event's website offers its visitors. */
export function TravelSettingsSection({ eventId, ...marks }: TravelSettingsSectionProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "travel" });
  const settings = useQuery(travelSettingsQuery(eventId));
  return (
    <Part title={t("title")} aria-label={t("title")} className="tw:border-t tw:border-line tw:pt-4">
      <p className="tw:mb-4 tw:text-sm tw:text-ink-soft">{t("description")}</p>
      <LoadState of={settings} loading={<LoadingPanel rows={3} label={t("loading")} />} failedTitle={t("loadFailed")}>
        {(loaded) => <TravelForm eventId={eventId} settings={loaded} {...marks} />}
      </LoadState>
    </Part>
  );
}

function TravelForm({
  eventId,
  settings,
  onUnsaved,
  onBusy,
}: TravelSettingsSectionProps & { settings: TravelSettings }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "travel" });
  const format = useFormat();
  const { data: event } = useEvent(eventId);
  // Empty until the event has loaded, and also when it has no currency. The settings don't wait
  // for the event, so the form can be on screen before it.
  const currency = event?.currency?.currency ?? "";
  // Undefined means that nothing has been decided yet. It has to differ from false, which means
  // that the user has closed the fold.
  const [showsMore, setShowsMore] = useState<boolean>();
  // React allows a component to set its own state while rendering if a condition ends it: here the
  // value is no longer undefined afterwards. For the same reason the fold doesn't spring open
  // again once the user has closed it, even if the dates still miss the event.
  if (showsMore === undefined && event && missesEvent(settings, event)) setShowsMore(true);
  // The settings are fetched again after a save, which also brings the lock version that the next
  // save must send.
  const save = useWrite({
    write: ({ changes, version }: { changes: Partial<TravelSettings>; version: number | null }, attempt) =>
      saveTravelSettings(eventId, changes, version, attempt),
    refreshes: { queryKey: travelSettingsQuery(eventId).queryKey },
    success: t("saved"),
    failure: t("saveFailed"),
  });
  // The mark is taken back by the cleanup, so it doesn't outlast a form that is unmounted during a
  // save.
  useEffect(() => {
    if (!save.isPending) return undefined;
    onBusy(true);
    return () => onBusy(false);
  }, [save.isPending, onBusy]);

  // Shared by all the percentage fields, so that they keep to one range: 0 to 20, with two
  // decimals.
  const percent = { min: 0, max: MOST_PERCENT, decimals: 2, hint: t("percentHint"), required: true };
  // In the currency's minor unit, like the value that the amount's `check` gets. An amount equal
  // to it passes; one unit more is refused, with the hint's text as the message.
  const most = settings.mostFixedMarkup;
  const fixedHint = t("fixedHint", { max: format.money(most, currency) });
  return (
    <Form
      draftPlace={`travel-settings/${eventId}`}
      initialValues={toValues(settings)}
      valuesOf={(copy) => toValues(parse(TravelSettings, copy))}
      undivided={MARKUPS.map((part) => [`${part}Markup` as const])}
      conflictTexts={{ message: t("conflict"), loadTheirs: t("reload") }}
      onSubmit={({ lockVersion }, { changes: { airports, ...changes } }) => {
        // The airports are missing from the changes while their text is untouched, and then they
        // must be missing from the request too. A changed "brs, lhr" is sent as ["BRS", "LHR"].
        const arrivalAirports = airports === undefined ? undefined : readAirportCodes(airports);
        return save({ changes: { ...changes, ...(arrivalAirports && { arrivalAirports }) }, version: lockVersion });
      }}
    >
      {({ isDirty, values }) => (
        <>
          <TellUnsaved onUnsaved={onUnsaved} />
          {OFFERS.map((offer) => (
            <ToggleField
              key={offer}
              name={offer}
              label={t(offer)}
              hint={!settings[`${offer}Available`] && t(`${offer}Unavailable`)}
            />
          ))}
          <TextField
            name="airports"
            label={t("airports")}
            hint={t("airportsHint")}
            check={(typed) => !readAirportCodes(typed) && t("airportsHint")}
          />
          <NumberField {...percent} name="hotelMarkup" label={t("hotelMarkup")} />
          <Button
            variant="tertiary"
            size="sm"
            fitContent
            aria-expanded={!!showsMore}
            onClick={() => setShowsMore(!showsMore)}
          >
            {t(showsMore ? "hideAdvanced" : "advanced")}
          </Button>
          <div ref={onReveal(() => setShowsMore(true))} className="tw:-mt-4">
            <Fold isOpen={!!showsMore} className="tw:flex tw:flex-col tw:gap-4 tw:pt-4">
              <NumberField name="hotelRadius" label={t("radius")} min={1} />
              <NumberField name="experiencesRadius" label={t("experiencesRadius")} min={1} />
              {event && missesEvent(values, event) && <Callout iconName="warning">{t("datesMissEvent")}</Callout>}
              <FieldRow>
                {Object.entries(DATES).map(([name, label]) => (
                  <DateField key={name} name={name} label={t(label)} />
                ))}
              </FieldRow>
              {MARKUPS.map((part) => {
                // `as const` keeps the type to the three exact field names, without which
                // `values[name]` below couldn't be typed. The kind found there decides whether a
                // percentage or an amount is asked for.
                const name = `${part}Markup` as const;
                return (
                  <FieldRow key={part}>
                    <SelectField
                      name={`${name}.kind`}
                      label={t(`markup.${part}`)}
                      options={(["percent", "fixed"] as const).map((value) => ({ value, label: t(value) }))}
                    />
                    {values[name].kind === "percent" ? (
                      <NumberField {...percent} name={`${name}.percent`} label={t("markupValue")} />
                    ) : (
                      <MoneyField
                        name={`${name}.amount`}
                        label={t("markupValue")}
                        hint={fixedHint}
                        currency={currency}
                        required
                        check={(minor) => minor > most && fixedHint}
                      />
                    )}
                  </FieldRow>
                );
              })}
            </Fold>
          </div>
          <SubmitButton disabled={!isDirty}>{t("save")}</SubmitButton>
        </>
      )}
    </Form>
  );
}
