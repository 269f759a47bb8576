/*
 * Serves the page where an event team sets up trading: settings, fees, load-in times and the link
 * through which traders apply. Settings and the link share one version, because saving, opening
 * and closing all run through `change`; fees and load-in times are resources beside it. Whether
 * applications are open isn't stored but worked out on each read from the link's state and the
 * dates still to come. The fee and slot hooks look at the traders, so that what traders refer to
 * stays in step.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { followPitchFee } from "../artists/contracts.ts";
import { hasEnded } from "../events/event-day.ts";
import { eventsOfSeries, seriesOfEvent } from "../events/series.ts";
import { links, makeLink, stateOfLink, stopLink } from "../portals/links.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { isCancelled, refuseIfCancelled } from "../tickets/inventory.ts";
import { fromApiTime } from "../times.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
import type { EventRow, World } from "../world.ts";
import { bookedOn, tradeFeeFields, tradeFees, traders, type TraderRow } from "./traders.ts";
import { loadInSlotFields, loadInSlots } from "./traders/load-in.ts";
import {
  settingFields,
  TAX_CLASSES,
  tradeSettingsOf,
  type Question,
  type SettingsRow,
} from "./traders/trade-settings.ts";

/**
 * Empty for an event without a series. The event itself must exist.
 */
function otherDates(world: World, eventId: string): EventRow[] {
  const series = seriesOfEvent(world, world.events.find(eventId)!);
  return series ? eventsOfSeries(world, series.id).filter(({ id }) => id !== eventId) : [];
}

/** The event's own, and the other dates of its series that one application covers, as far as they are still to come. */
export function datesToApplyFor(world: World, eventId: string): EventRow[] {
  // The settings hold event ids as numbers and the events have strings, hence the conversion in
  // the filter. A cancelled date is dropped from the others only; for the event itself, opening
  // checks that separately.
  const asked = tradeSettingsOf(world, eventId).series_event_ids;
  const others = otherDates(world, eventId).filter((event) => asked.includes(Number(event.id)) && !isCancelled(event));
  return [world.events.find(eventId)!, ...others].filter((event) => !hasEnded(world, event));
}

export function addTradeSetupRoutes(api: Api): void {
  const { app, world } = api;
  const path = "event/:eventId/trade-setup";

  // Asking for a new link leaves the stopped one in the table, so the last one counts. Undefined
  // if applications have never been opened.
  const applicationOf = (eventId: string) =>
    links(world)
      .all((link) => link.kind === "trade-application" && link.subjectId === eventId)
      .at(-1);

  function shown(c: Context, eventId: string) {
    const { id: _id, eventId: _event, ...settings } = tradeSettingsOf(world, eventId);
    const ofEvent = <Row extends WorkspaceRow>(rows: Row[]) =>
      rows.filter((row) => row.eventId === eventId).map(({ eventId: _, id, ...row }) => ({ id: Number(id), ...row }));
    const link = applicationOf(eventId);
    // An active link isn't enough: once every date is over, the page shows applications as closed
    // and gives no address, though nobody stopped the link.
    const isOpen = !!link && stateOfLink(world, link) === "active" && datesToApplyFor(world, eventId).length > 0;
    return {
      application: { is_open: isOpen, url: isOpen ? new URL(`/${link.id}`, c.req.url).href : null },
      settings,
      tax_classes: TAX_CLASSES.map(({ id, name }) => ({ id, name })),
      series_candidates: otherDates(world, eventId).map(({ id, displayName, startDate }) => ({
        event_id: Number(id),
        date: startDate?.slice(0, 10),
        name: displayName,
      })),
      fees: ofEvent(tradeFees(world).all()),
      load_in_slots: ofEvent(loadInSlots(world).all()).map((slot) => ({
        ...slot,
        booked_count: bookedOn(world, String(slot.id)).length,
      })),
    };
  }

  app.get(`/api/${path}`, (c) => c.json({ data: shown(c, eventFor(c, "event.workspace").id) }));

  // Runs `act` on the settings if the sender has seen their latest version. `act` may return
  // fields to merge or nothing at all, as closing does; the version goes up either way.
  const change =
    (act: (settings: SettingsRow, sent: Record<string, unknown>) => object | void) => async (c: Context) => {
      const { id } = eventFor(c, "event.edit");
      const sent = await readAttributes(c);
      const settings = tradeSettingsOf(world, id);
      // A missing version becomes NaN and is refused like an old one.
      if (Number(sent.expected_version) !== settings.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: settings });
      // If `act` throws, neither the fields nor the version change.
      Object.assign(settings, act(settings, sent), { version: settings.version + 1 });
      return c.json({ data: shown(c, id) });
    };

  app.patch(
    `/api/${path}/settings`,
    change((_, sent) => {
      // Names that aren't settings are dropped, which also lets the expected version travel in the
      // same body.
      const known = Object.fromEntries(Object.entries(sent).filter(([name]) => name in settingFields));
      // New questions arrive without an id and get one here. Those that have one keep it, so an
      // edited question remains the same question.
      const questions = (known.application_questions as Question[] | undefined)?.map((question) => ({
        ...question,
        id: question.id ?? crypto.randomUUID(),
      }));
      // If no questions were sent, the key is left out and the stored ones stay.
      return { ...known, ...(questions && { application_questions: questions }) };
    }),
  );
  app.post(
    `/api/${path}/open`,
    change(({ eventId }, { new_link }) => {
      // Both refusals come before the link is touched.
      refuseIfCancelled(world.events.find(eventId)!);
      if (!datesToApplyFor(world, eventId).length) throw new Refusal(422, "This event is over", { code: "event_over" });
      const last = applicationOf(eventId);
      // Opening again revives the last link, so an address that traders already have works once
      // more.
      if (last && !new_link) last.stoppedAt = null;
      else {
        // The old link is stopped before the new one is made, so two addresses aren't open side by
        // side. With no link yet, one is made whether or not a new one was asked for.
        if (last) stopLink(world, last);
        makeLink(world, { kind: "trade-application", eventId, subjectId: eventId, person: "Traders" });
      }
    }),
  );
  app.post(
    `/api/${path}/close`,
    change(({ eventId }) => {
      // Closing an event that was never opened just raises the version.
      const link = applicationOf(eventId);
      if (link) stopLink(world, link);
    }),
  );

  addResource(api, {
    path: `${path}/fees`,
    only: ["create", "change", "remove"],
    may: "event.edit",
    version: "version",
    table: tradeFees,
    fields: tradeFeeFields,
    // The deposit may be left empty, which counts as 0 here.
    check: ({ name, price_cents, deposit_cents }) => ({
      name: !name.trim() && "Required",
      price_cents: price_cents < 0 && "Enter 0 or more",
      deposit_cents: (deposit_cents ?? 0) < 0 && "Enter 0 or more",
    }),
    onWritten({ before, after }, { user }) {
      // A new fee has no `before`, which gives NaN and so matches no trader. After a change or a
      // removal, the traders on that pitch fee are found by its old id.
      const isOwed = ({ pitch_fee_id }: TraderRow) => pitch_fee_id === Number(before?.id);
      for (const trader of traders(world).all(isOwed)) followPitchFee(world, trader, { before, after }, user);
    },
  });
  addResource(api, {
    path: `${path}/load-in-slots`,
    only: ["create", "change", "remove"],
    may: "event.edit",
    table: loadInSlots,
    fields: loadInSlotFields,
    // The end must be later than the start: equal times are refused, and the negation also refuses
    // a comparison with NaN.
    check: ({ starts_at, ends_at, capacity }) => ({
      ends_at: !(fromApiTime(ends_at) > fromApiTime(starts_at)) && "Must be after the start",
      capacity: capacity < 1 && "Must be at least 1",
    }),
    // Throwing here stops a removal that would leave traders pointing at a slot that is gone.
    onRemove({ id }) {
      if (bookedOn(world, id).length)
        throw new Refusal(409, "Somebody is booked on this time", { code: "slot_booked" });
    },
  });
}
