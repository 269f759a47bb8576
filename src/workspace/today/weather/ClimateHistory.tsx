/*
 * Shows the averages and records for a calendar day as one large pair of temperatures, a grid of
 * smaller figures and a footer on their source. Figures that the climatology lacks are left out of
 * the grid instead of standing empty.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import type { Climatology } from "./weather";
import { withUnit } from "./with-unit";

/** The usual weather on the event's date. */
export function ClimateHistory({ climate }: { climate: Climatology }) {
  const { t } = useTranslation("events", { keyPrefix: "weather" });
  const format = useFormat();
  // The month counts from 1 but Date.UTC counts from 0, so month 2 and day 29 become
  // Date.UTC(2024, 1, 29). Where the number of years is null or 0, the footer does without it.
  const { month, day, temp, units, sampleYears: years, location } = climate;
  // A leap year, so that 29 February exists.
  const date = format.venueDay(new Date(Date.UTC(2024, month - 1, day)), { day: "numeric", month: "long" });
  // Null becomes undefined, which the filter below drops. A value of 0 stays, as it has become the
  // text "0°" by then.
  const degrees = (value: number | null) => (value === null ? undefined : `${value}${units.temperature ?? "°"}`);
  const figures = [
    ["recordHigh", degrees(temp.recordHigh)],
    ["recordLow", degrees(temp.recordLow)],
    ["typicalRain", withUnit(climate.precipitationMm, units.precipitation, format)],
    ["humidity", climate.humidityPct === null ? undefined : format.percent(climate.humidityPct)],
    ["wind", withUnit(climate.windSpeedMean, units.windSpeed, format)],
  ].filter(([, value]) => value);
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <div>
        <p className="tw:text-ink-soft">{t("typicallyOn", { date })}</p>
        <p className="tw:text-3xl tw:font-semibold tw:tracking-tight tw:tabular-nums">
          {temp.averageHigh}° / {temp.averageLow}°
        </p>
        <p className="tw:text-sm tw:text-ink-soft">
          {t("averageHighLow", { unit: units.temperature ? ` (${units.temperature})` : "" })}
        </p>
      </div>
      <DefinitionList className="tw:grid-cols-3 tw:gap-x-3 tw:gap-y-3">
        {figures.map(([key, value]) => (
          <DefinitionItem key={key} label={t(key!)}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
      <p className="tw:text-xs tw:text-ink-faint">
        {location}
        {years ? t("historicalFooterWithYears", { years }) : t("historicalFooter")}
      </p>
    </div>
  );
}
