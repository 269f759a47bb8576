/*
 * Draws a forecast around one day at a time: a moving scene and large figures on top, and a strip
 * of days below from which another can be picked. For the first forecast day the present weather
 * takes the place of the day's own values where it is known, while the grid of figures keeps to
 * the day as a whole. ForecastView holds the choice, and Days and its tiles only report clicks
 * back to it. Rain is turned into millimetres for the scene and the wording, but is listed in the
 * units of the answer.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { fadeEdges } from "@/kit/layout/fade-edges";
import { Callout } from "@/kit/status/Callout";
import type { EventWeather, WeatherAlert, WeatherDay } from "./weather";
import { weatherScene } from "./weather-scene";
import { WeatherIcon } from "./WeatherIcon";
import { WeatherSceneView } from "./WeatherSceneView";
import { withUnit } from "./with-unit";

interface ForecastViewProps {
  weather: EventWeather;
  /** Plain days. */
  eventStart: string;
  /**
   * The last day counts as part of the event; for an event of one day it equals eventStart.
   */
  eventEnd: string;
  /**
   * Clock times are shown in this zone, not in the reader's own.
   */
  timeZone: string;
}

/**
 * Leaves out the letter of the unit. A value of -0.4 comes out as "0°", since the text of negative
 * zero has no sign.
 */
const degrees = (value: number) => `${Math.round(value)}°`;

/** The event's first day, or the one that is chosen, among those that are forecast. */
export function ForecastView({ weather, eventStart, eventEnd, timeZone }: ForecastViewProps) {
  const { t } = useTranslation("events", { keyPrefix: "weather" });
  const format = useFormat();
  const describe = (words: string, mm: number | null) => {
    // An empty text is dropped by the filter where the line is put together, so no stray separator
    // is left.
    if (!words) return "";
    const { kind } = weatherScene(words);
    // For rain the amount decides and not the wording: "moderate rain" with 1 mm reads as light
    // rain, 2 mm as rain and 8 mm as heavy rain. An unknown amount counts as 0, hence light.
    const rain = (mm ?? 0) >= 8 ? "heavyRain" : (mm ?? 0) >= 2 ? "rain" : "lightRain";
    return t(`conditions.${kind === "rain" ? rain : kind}`);
  };
  const { current, daily, alerts, units } = weather;
  // Plain days in the form "2027-01-05" sort as text in the order of time, so no dates need
  // parsing.
  const isEventDay = ({ date }: WeatherDay) => date >= eventStart && date <= eventEnd;
  // Holds the date and not the day itself, so the choice survives a refetch that brings new
  // objects.
  const [chosen, setChosen] = useState<string>();
  // A chosen date that is no longer forecast falls back to the event's first forecast day, and
  // then to the first day of all.
  const day = daily.find(({ date }) => date === chosen) ?? daily.find(isEventDay) ?? daily[0];
  // Takes the first day as today. The test of day itself matters for an empty list, where day and
  // daily[0] are both undefined and so equal.
  const isNow = !!current && day === daily[0] && !!day;
  const shown = isNow ? current : day;
  if (!shown || !day) return null;
  const { conditions, windSpeed } = shown;
  const rain = isNow ? current.precipitation : day.precipitationSum;
  // The scene and the wording reckon in millimetres, so 0.5 in becomes 12.7. Null and 0 pass
  // through unchanged.
  const rainMm = rain && rain * (units.precipitation?.startsWith("in") ? 25.4 : 1);
  // A missing time stays null, which takes its row out of the figures.
  const clock = (moment: string | null) => moment && format.moment(moment, { timeStyle: "short", timeZone });
  // The strongest wind decides what can stand outside, whether it is forecast for later or blows already.
  const strongest = (windSpeed ?? 0) > (day.windSpeed ?? -1) ? windSpeed : day.windSpeed;
  // A day without a total falls back to the rain shown above. For the wind, 35 now against 20
  // forecast gives 35; a day without wind counts as -1, so that even a calm 0 measured now is
  // used.
  const wholeDay = { rain: day.precipitationSum ?? rain, wind: strongest };
  // Each entry is a label's key with its value, and empty values are filtered out. A rain total of
  // 0 goes too, while the chance of rain is tested against null, so that 0 still gets formatted.
  const figures = [
    ["precip", day.precipitationProbabilityPct !== null && format.percent(day.precipitationProbabilityPct)],
    ["rain", !!wholeDay.rain && withUnit(wholeDay.rain, units.precipitation ?? "mm", format)],
    ["wind", withUnit(wholeDay.wind, units.windSpeed, format)],
    ["sunrise", clock(day.sunrise)],
    ["sunset", clock(day.sunset)],
  ].filter(([, value]) => value);

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <WeatherSceneView
        conditions={conditions}
        windSpeed={windSpeed}
        windUnit={units.windSpeed}
        precipMm={rainMm}
        isDay={isNow ? current.isDay : true}
      />
      {alerts.map((alert) => (
        <WeatherAlertRow key={`${alert.event} ${alert.startsAt}`} alert={alert} timeZone={timeZone} />
      ))}
      <div className="tw:relative tw:flex tw:items-center tw:gap-3">
        <WeatherIcon conditions={conditions} isDay={isNow ? current.isDay : true} size={40} />
        <div className="tw:min-w-0">
          <p className="tw:text-sm tw:text-ink-soft">
            {isNow ? t("now") : format.venueDay(day.date, { weekday: "long", day: "numeric", month: "long" })}
          </p>
          <p className="tw:text-3xl tw:font-semibold tw:tracking-tight tw:tabular-nums">
            {degrees(isNow ? current.temp : day.tempMax)}
          </p>
          <p className="tw:text-sm tw:text-ink-soft">
            {[
              describe(conditions, rainMm),
              isNow && current.feelsLike !== null
                ? t("feelsLike", { temp: degrees(current.feelsLike) })
                : t("lowTemperature", { temp: degrees(day.tempMin) }),
            ]
              .filter(Boolean)
              .join(" · ")}
          </p>
        </div>
      </div>
      <DefinitionList className="tw:grid-cols-3 tw:gap-x-3 tw:gap-y-3">
        {figures.map(([key, value]) => (
          <DefinitionItem key={String(key)} label={t(String(key))}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
      <Days days={daily} chosen={day}>
        {(each) => (
          <WeatherDayTile
            key={each.date}
            day={each}
            units={units}
            isEventDay={isEventDay(each)}
            selected={each === day}
            onSelect={() => setChosen(each.date)}
          />
        )}
      </Days>
      {current?.observedAt && (
        <p className="tw:relative tw:text-xs tw:text-ink-faint">{t("asOf", { time: clock(current.observedAt) })}</p>
      )}
    </div>
  );
}

interface DaysProps {
  days: readonly WeatherDay[];
  chosen: WeatherDay;
  /**
   * Called once for each day and must return one element, as Days finds a tile by the day's index.
   */
  children: (day: WeatherDay) => ReactNode;
}

/** The days in a strip, which starts at the chosen one. */
function Days({ days, chosen, children }: DaysProps) {
  const { t } = useTranslation("events", { keyPrefix: "weather" });
  const strip = useRef<HTMLDivElement | null>(null);
  // Kept from the first render, so picking another day doesn't make the strip jump.
  const first = useRef(days.indexOf(chosen));
  useEffect(() => {
    const tile = strip.current?.children[first.current] as HTMLElement | undefined;
    // Puts the tile's left edge in the middle of the strip: at an offset of 600 in a strip 400
    // wide it scrolls to 400. The browser turns a negative result into 0. The offset is measured
    // from the strip because the strip is positioned; without tw:relative there it would be
    // measured from an outer element.
    if (strip.current && tile) strip.current.scrollLeft = tile.offsetLeft - strip.current.clientWidth / 2;
  }, []);
  // Moves by two thirds of the visible width, 240 of 360 pixels, so some of the days seen before
  // stay in view.
  const turn = (direction: 1 | -1) =>
    strip.current?.scrollBy({ left: (direction * strip.current.clientWidth * 2) / 3, behavior: "smooth" });
  return (
    <div className="tw:relative tw:flex tw:items-center tw:gap-1">
      <Button
        variant="transparent"
        size="fit-compact"
        aria-label={t("scrollEarlierDays")}
        startIcon={<ChevronLeft size={16} />}
        onClick={() => turn(-1)}
      />
      <div
        ref={(element) => {
          // The element is needed twice, for scrolling here and by fadeEdges, so one callback
          // serves both.
          strip.current = element;
          return fadeEdges(element);
        }}
        className="tw:relative tw:flex tw:min-w-0 tw:grow tw:gap-1.5 tw:overflow-x-auto tw:p-0.5 tw:[scrollbar-width:none]"
      >
        {days.map(children)}
      </div>
      <Button
        variant="transparent"
        size="fit-compact"
        aria-label={t("scrollLaterDays")}
        startIcon={<ChevronRight size={16} />}
        onClick={() => turn(1)}
      />
    </div>
  );
}

interface WeatherDayTileProps {
  day: WeatherDay;
  units: EventWeather["units"];
  isEventDay: boolean;
  selected: boolean;
  onSelect: () => void;
}

function WeatherDayTile({ day, units, isEventDay, selected, onSelect }: WeatherDayTileProps) {
  const { t } = useTranslation("events", { keyPrefix: "weather" });
  const format = useFormat();
  const { date, conditions, tempMax, tempMin, precipitationProbabilityPct: chance, precipitationSum: rain } = day;
  // The chance of rain goes first, even at 0, and the amount stands in only where the chance is
  // unknown. With neither, or an amount of 0, the line is empty but keeps its height, so the tiles
  // stay alike.
  const wetness =
    chance !== null ? format.percent(chance) : rain ? withUnit(rain, units.precipitation ?? "mm", format) : null;
  return (
    <button
      type="button"
      aria-pressed={selected}
      onClick={onSelect}
      className={cn(
        "tw:flex tw:w-16 tw:shrink-0 tw:flex-col tw:items-center tw:gap-1 tw:rounded-control tw:border tw:border-line tw:bg-surface/80 tw:py-2 tw:text-xs tw:tabular-nums tw:hover:border-line-strong",
        selected && "tw:border-accent tw:ring-1 tw:ring-accent tw:hover:border-accent",
      )}
    >
      <span className="tw:flex tw:items-center tw:gap-1 tw:font-medium">
        {format.venueDay(date, { weekday: "short", day: "numeric" })}
        {isEventDay && (
          <span title={t("eventDay")} className="tw:size-1.5 tw:rounded-full tw:bg-accent">
            <span className="tw:sr-only">{t("eventDay")}</span>
          </span>
        )}
      </span>
      <WeatherIcon conditions={conditions} size={20} />
      <span>
        {degrees(tempMax)} / {degrees(tempMin)}
      </span>
      <span className="tw:min-h-4 tw:text-ink-soft">{wetness}</span>
    </button>
  );
}

function WeatherAlertRow({ alert, timeZone }: { alert: WeatherAlert; timeZone: string }) {
  const format = useFormat();
  // A missing time adds nothing to the list, so an alert without an end shows its start alone,
  // with no dash.
  const times = [alert.startsAt, alert.endsAt].flatMap((moment) => (moment ? format.moment(moment, { timeZone }) : []));
  return (
    <Callout iconName="warning" role="alert" className="tw:relative">
      <span>
        <strong className="tw:block tw:font-medium">{alert.event}</strong>
        <span className="tw:block">{times.join(" – ")}</span>
        {alert.sender && <span className="tw:block tw:text-ink-soft">{alert.sender}</span>}
      </span>
    </Callout>
  );
}
