// How many people each team needs through a day, from how many guests come and when doors open and close.
import { DAY, HOUR } from "../../clock.ts";
import { isDayOf } from "../../events/event-rules.ts";
import { ticketCountOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { sum } from "../../rows.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";

/** By team: how many guests one person looks after, and the fewest people while doors are open. */
const TEAMS = {
  entry: { guests: 150, least: 2 },
  stewarding: { guests: 100, least: 2 },
  first_aid: { guests: 500, least: 2 },
  information: { guests: 1000, least: 1 },
  cleaning: { guests: 500, least: 1 },
};

interface Facts {
  capacity?: string;
  doors_open?: string;
  doors_close?: string;
}

/** What isn't said is taken from the event, as far as it knows. */
export function forecastFor(world: World, event: EventRow, day: string, said: Facts) {
  const isShowDay = isDayOf(event, day);
  const clockIn = (date: string | undefined) => (isShowDay && date ? date.slice(11, 16) : null);
  const sold = sum(salesOf(world, event.id).orders, ticketCountOf);
  const facts = {
    capacity: Number(said.capacity) || sold || null,
    doors_open: said.doors_open || clockIn(event.checkInStart ?? event.startDate),
    doors_close: said.doors_close || clockIn(event.endDate),
  };
  const open = fromApiTime(`${day} ${facts.doors_open?.slice(0, 2)}:00:00`);
  const close = fromApiTime(`${day} ${facts.doors_close}:00`);
  const length = Math.ceil((close + (close <= open ? DAY : 0) - open) / HOUR);
  if (!facts.capacity || Number.isNaN(length)) return { facts, hours: [], departments: [] };

  const building = Math.max(1, Math.round(length / 4));
  const crowd = Array.from({ length }, (_, hour) => {
    const share = hour === length - 1 && length > 1 ? 0.5 : Math.min(1, (hour + 1) / building);
    return Math.round(facts.capacity! * share);
  });
  const peopleAt = (key: string, { guests, least }: { guests: number; least: number }, hour: number) => {
    const busy = key === "entry" && hour >= building ? crowd[hour]! / 4 : crowd[hour]!;
    return Math.max(least, Math.ceil(busy / guests));
  };
  return {
    facts,
    hours: crowd.map((on_site, hour) => ({ hour: toApiTime(open + hour * HOUR), on_site })),
    departments: Object.entries(TEAMS).map(([key, team]) => ({
      key,
      hours: crowd.map((_, hour) => peopleAt(key, team, hour)),
    })),
  };
}
