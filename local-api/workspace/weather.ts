/*
 * Makes up the weather at an event's venue, so that the same latitude and date give the same
 * answer. usualAt sets the season's temperature, chance scatters the days around it, and dayOf
 * turns both into one day in metric units. The route takes as many days as are asked for, from
 * today at the venue, converts them on the way out, and adds the usual weather on the event's own
 * date.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, HOUR } from "../clock.ts";
import { venueTimeOf } from "../sales/figures.ts";
import { fromApiTime, toApiDay, toIso } from "../times.ts";
import { eventFor } from "../rights.ts";

/** From 0 to 1, the same for the same number. */
const chance = (seed: number): number => Math.abs(Math.sin(seed * 12.9898) * 43_758.5453) % 1;

/** The usual temperature of a day at noon: warmest in July, or in January south of the equator. */
function usualAt(latitude: number, at: number): number {
  // Counts days since 1970; day 200 of a year is in July, where the cosine peaks. The sign turns
  // the curve round in the south.
  const season = Math.cos(((at / DAY - 200) / 365.25) * 2 * Math.PI) * Math.sign(latitude || 1);
  // At latitude 50 the mean is 13°, and the season adds or takes 8: about 21° in July and 5° in
  // January.
  return 29 - Math.abs(latitude) * 0.32 + season * Math.abs(latitude) * 0.16;
}

/**
 * From dry to wet, six long like COLD_SKIES, since dayOf picks from either by the same index.
 */
const SKIES = ["clear sky", "few clouds", "scattered clouds", "overcast clouds", "light rain", "moderate rain"];
const COLD_SKIES = [...SKIES.slice(0, 4), "light snow", "snow"];

/**
 * The seed grows by one a day, and the fractions added to it draw wetness, wind and the night's
 * drop separately. A wetness of 0.8 gives index 4, light rain or light snow, a 72% chance and 4
 * mm.
 */
function dayOf(latitude: number, at: number) {
  const place = Math.round(latitude * 7 + at / DAY);
  const high = usualAt(latitude, at) + chance(place) * 8 - 4;
  const wetness = chance(place + 0.5);
  // At latitude 50 the day lasts from 8 to 16 hours, with 12 near the March equinox; a negative
  // latitude swaps the seasons.
  const daylight = 12 * HOUR + Math.sin(((at / DAY - 80) / 365.25) * 2 * Math.PI) * latitude * 0.08 * HOUR;
  return {
    high,
    low: high - 4 - chance(place + 0.2) * 4,
    conditions: (high < 2 ? COLD_SKIES : SKIES)[Math.floor(wetness * 6)]!,
    chanceOfRain: Math.round(wetness * 90),
    rain: wetness > 0.66 ? (wetness - 0.6) * 20 : 0,
    wind: 8 + chance(place + 0.7) * 40,
    sunrise: toIso(at + 12 * HOUR - daylight / 2),
    sunset: toIso(at + 12 * HOUR + daylight / 2),
  };
}

/** The weather follows from the place and the date. */
export const addWeatherRoutes = ({ app, world }: Api): void =>
  void app.get("/api/event/:eventId/weather", (c) => {
    const event = eventFor(c, "event.workspace");
    const { latitude, city } = event.venue ?? {};
    if (!latitude) throw new Refusal(404, "There is no weather for this event");
    const { units, days = "7", forecast } = c.req.query();
    const isImperial = units === "imperial";
    const round = (value: number, digits = 0) => Number(value.toFixed(digits));
    const degrees = (celsius: number) => round(isImperial ? celsius * 1.8 + 32 : celsius);
    const speed = (kmh: number) => round(isImperial ? kmh / 1.609 : kmh);
    const depth = (mm: number) => (isImperial ? round(mm / 25.4, 2) : round(mm, 1));

    const now = +world.now();
    // Midnight UTC of the date at the venue, not the server's, so that adding DAY steps through
    // calendar dates without clock changes.
    const today = Date.parse(venueTimeOf(event, now).slice(0, 10));
    const daily = Array.from({ length: Number(days) }, (_, place) => {
      const at = today + place * DAY;
      const { high, low, conditions, chanceOfRain, rain, wind, sunrise, sunset } = dayOf(latitude, at);
      return {
        date: toApiDay(at),
        temp_max: degrees(high),
        temp_min: degrees(low),
        conditions,
        precipitation_probability_pct: chanceOfRain,
        precipitation_sum: depth(rain),
        wind_speed: speed(wind),
        sunrise,
        sunset,
      };
    });
    const [first] = daily;
    // Looks at the wind in km/h before rounding or conversion, so the warning falls on the same
    // day in either unit. Only the first such day gets an alert.
    const windy = Array.from({ length: Number(days) }, (_, place) => today + place * DAY).find(
      (at) => dayOf(latitude, at).wind > 44,
    );
    const show = new Date(fromApiTime(event.startDate));
    const usual = usualAt(latitude, +show);
    return c.json({
      data: {
        units: {
          temperature: isImperial ? "°F" : "°C",
          precipitation: isImperial ? "in" : "mm",
          wind_speed: isImperial ? "mph" : "km/h",
        },
        ...(forecast !== "false" && {
          current: {
            observed_at: toIso(now),
            temp: first!.temp_max - 1,
            feels_like: first!.temp_max - 4,
            conditions: first!.conditions,
            wind_speed: first!.wind_speed,
            precipitation: first!.precipitation_sum,
            is_day: toIso(now) > first!.sunrise && toIso(now) < first!.sunset,
          },
          daily,
          alerts: windy
            ? [
                {
                  event: "Yellow wind warning",
                  starts_at: toIso(windy + 15 * HOUR),
                  ends_at: toIso(windy + 23 * HOUR),
                  sender: "Met Office",
                },
              ]
            : [],
        }),
        climatology: {
          month: show.getUTCMonth() + 1,
          day: show.getUTCDate(),
          temp: {
            average_high: degrees(usual),
            average_low: degrees(usual - 5),
            record_high: degrees(usual + 8),
            record_low: degrees(usual - 14),
          },
          units: {
            temperature: isImperial ? "°F" : "°C",
            precipitation: isImperial ? "in" : "mm",
            wind_speed: isImperial ? "mph" : "km/h",
          },
          precipitation_mm: depth(2.4),
          humidity_pct: 82,
          wind_speed_mean: speed(19),
          location: city,
          sample_years: 30,
        },
      },
    });
  });
