/*
 * Decides whether an event has weather worth showing, and in which form. The event's dates give
 * the number of days to ask for, the query's answer then settles whether the forecast, the usual
 * weather or an error is shown, and the card stays away in the remaining cases. The chosen units
 * go into the query, so switching them asks again, while switching between forecast and history
 * only changes what is drawn.
 */
import { Cloud } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { hasPassed } from "@/kernel/events/event-time";
import { browserStorage } from "@/kit/browser/stored";
import { cn } from "@/kit/cn";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Spinner } from "@/kit/status/Spinner";
import { ClimateHistory } from "./ClimateHistory";
import { ForecastView } from "./ForecastView";
import { forecastDays, useEventWeather, usualUnits, type UnitSystem } from "./weather";

interface EventWeatherCardProps {
  eventId: string;
  eventStartDate: string | undefined;
  eventEndDate: string | undefined;
  eventTimeZone: string | undefined;
  eventCountry: string | undefined;
  units?: UnitSystem;
  days?: number;
}

const UNITS_KEY = "weather-units";
/**
 * Compares the stored text with the two known systems, so anything else counts as no choice.
 */
const readUnits = () => ["metric", "imperial"].find((known) => known === browserStorage.read(UNITS_KEY));

/** The forecast for the event's days, or what the weather usually is then; nothing where neither is known. */
export function EventWeatherCard(props: EventWeatherCardProps) {
  const { eventId, eventStartDate = "", eventEndDate, eventTimeZone = "UTC", eventCountry, days = 7 } = props;
  const { t } = useTranslation("events", { keyPrefix: "weather" });
  // The user's stored choice comes first, then the units prop, then what is usual in the event's
  // country. This runs on the first render only, so a later change of the props doesn't override
  // the switch.
  const [units, setUnits] = useState(
    () => (readUnits() as UnitSystem | undefined) ?? props.units ?? usualUnits(eventCountry),
  );
  const [mode, setMode] = useState<"forecast" | "historical">("forecast");
  // Settled on the first render, so the card doesn't disappear from an open page when the event
  // ends. An event without an end date is judged by its start.
  const [isToCome] = useState(() => !!eventStartDate && !hasPassed(eventEndDate || eventStartDate, eventTimeZone));
  // With 7 days by default, an event that runs from 3 to 9 days ahead asks for 10, so that its
  // last day is included. One that starts in 20 days gives 0, which stands for no forecast.
  const asked = forecastDays({ startDate: eventStartDate, endDate: eventEndDate, timezone: eventTimeZone }, days);
  // Cut to "2027-01-05", the form in which ForecastView compares days as text.
  const [start, end] = [eventStartDate, eventEndDate || eventStartDate].map((date) => date.slice(0, 10));
  const query = useEventWeather(eventId, {
    units,
    days: asked || days,
    forecast: asked > 0,
    eventDate: start,
    enabled: isToCome,
  });
  const { data: weather, isError, isFetching, isPlaceholderData } = query;
  const climate = weather?.climatology;
  // These two statuses mean that there is no weather to be had for this event, so the card hides.
  // Other failures can show the error text.
  const isUnknown = [404, 422].includes(failureStatus(query.error) ?? 0);
  // The third test covers the first load, during which nothing is drawn. The last one hides an
  // event out of the forecast's reach that has no climatology, even after a failure, so the error
  // text appears only where a forecast was asked for.
  if (!isToCome || isUnknown || (!weather && !isError) || (!asked && !climate)) return null;
  // The user's mode counts only when both views exist; otherwise the one that is there is shown.
  const view = !asked ? "historical" : climate ? mode : "forecast";

  return (
    <Card
      icon={<Cloud size={18} fill="currentColor" aria-hidden="true" />}
      title={t("title")}
      className="tw:relative tw:isolate tw:overflow-hidden"
      contentClassName={cn(isPlaceholderData && "tw:opacity-45")}
      aria-busy={isPlaceholderData}
      data-warns={!!weather?.alerts.length || undefined}
      addition={isFetching && <Spinner size={14} />}
      rightAction={
        <>
          {asked > 0 && climate && (
            <SegmentedSwitch
              size="small"
              ariaLabel={t("title")}
              options={[
                { value: "forecast", label: t("forecast") },
                { value: "historical", label: t("historical") },
              ]}
              value={mode}
              onChange={setMode}
            />
          )}
          <SegmentedSwitch
            size="small"
            ariaLabel="°C, °F"
            options={[
              { value: "metric", label: "°C" },
              { value: "imperial", label: "°F" },
            ]}
            value={units}
            onChange={(chosen) => {
              setUnits(chosen);
              browserStorage.write(UNITS_KEY, chosen);
            }}
          />
        </>
      }
    >
      <div
        aria-hidden="true"
        className="tw:absolute tw:inset-0 tw:-z-10 tw:bg-linear-to-b tw:from-accent-soft tw:to-surface tw:opacity-40"
      />
      {view === "historical" && climate ? (
        <ClimateHistory climate={climate} />
      ) : weather ? (
        <ForecastView weather={weather} eventStart={start!} eventEnd={end!} timeZone={eventTimeZone} />
      ) : (
        <p className="tw:text-ink-soft">{t("loadError")}</p>
      )}
    </Card>
  );
}
