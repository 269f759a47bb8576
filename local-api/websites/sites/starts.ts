// How websites come into being: from a template, built by Orin, or for one event.
import { escapeHtml } from "../../../src/kit/values/escape-html.ts";
import { languageFor, readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, eventFor, may } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { chosen, chosenEvents, newSite, sites, type SiteRow } from "../records.ts";
import { showSite, SITE_PATH } from "../sites.ts";
import { textsAbout } from "./event-texts.ts";
import { buildPages, TEMPLATES, writeTexts } from "./templates.ts";

/** The stages of Orin's work, each of which takes a moment. */
const STAGES = ["queued", "reading", "building", "writing", "reviewing"];
/**
 * Five stages of two seconds each: a start that goes well reads as completed ten seconds after
 * `startedAt`.
 */
const STAGE_MS = 2 * SECOND;
/**
 * Used by `fill` below, not by the staged starts. The text comes after eight seconds, and
 * `slow_at` lies at twice that, sixteen.
 */
const FILL_MS = 8 * SECOND;

/** These words in what Orin is given make her give up, or never finish. */
const fateOf = (text: string) => (/\bfail\b/i.test(text) ? "fails" : /\bhang\b/i.test(text) ? "hangs" : undefined);

/**
 * `siteId` stays null until the first timer has made the website. `fate` is settled when the start
 * is asked for and doesn't change afterwards.
 */
interface StartRow {
  id: string;
  brandId: string;
  startedAt: number;
  siteId: string | null;
  fate: ReturnType<typeof fateOf>;
}
const starts = table<StartRow>();

/**
 * The progress isn't stored but worked out from the clock at each reading. Five seconds after the
 * start, floor(5000 / 2000) gives stage 2, which is "building" and still running.
 */
function showStart(world: World, { id, startedAt, siteId, fate }: StartRow) {
  const stage = Math.floor((world.now().getTime() - startedAt) / STAGE_MS);
  // A start that is to fail does so on reaching index 3, "writing", six seconds in. Before that it
  // looks like any other.
  const hasFailed = fate === "fails" && stage >= 3;
  // A start with a fate never completes. One that hangs reads as running for good, with its stage
  // held at index 3.
  const isDone = !fate && stage >= STAGES.length;
  return {
    id: Number(id),
    status: hasFailed ? "failed" : isDone ? "completed" : "running",
    stage: STAGES[Math.min(stage, fate ? 3 : STAGES.length - 1)],
    site_id: siteId && Number(siteId),
  };
}

/**
 * The clone keeps websites from sharing nested values, such as settings, with `newSite` or with
 * each other.
 */
const makeSite = (world: World, values: Partial<SiteRow> & Pick<SiteRow, "brandId" | "name">): SiteRow =>
  sites(world).create(structuredClone({ ...newSite, ...values }));

interface AiStart {
  source?: string;
  name?: string;
  event_ids?: unknown[];
  url?: string;
  flyer_url?: string;
  description?: string;
  structural_template?: string;
}

export function addStartRoutes({ app, world }: Api): void {
  app.get("/api/brands/:brandId/site-templates", (c) => {
    const { kind = "site", event_id } = c.req.query();
    // With an event the right is checked on that event, otherwise on the brand, where viewing is
    // enough.
    if (event_id) eventFor(c, "event.manage", event_id);
    else brandFor(c, "brand.view");
    // The one that fits the event best comes first.
    const isFestival = Object.entries(world.events.find(event_id)?.eventType ?? {}).some(
      ([type, isOn]) => isOn && /festival/i.test(type),
    );
    // The sort is stable and gives weight to `event_festival` alone, so for other events the
    // templates keep the order of the list.
    const found = TEMPLATES.filter((template) => template.kind === kind).toSorted(
      (one, other) =>
        Number(other.key === "event_festival" && isFestival) - Number(one.key === "event_festival" && isFestival),
    );
    // The suggested blocks are those of the home page, so a template needs at least one page.
    // "venue" gives hero, event_list_featured, text and newsletter_signup.
    return c.json({
      data: found.map(({ key, name, pages }) => ({
        key,
        name,
        recommended_blocks: Object.values(pages)[0]!.map(([type]) => type),
      })),
    });
  });

  app.post(`/api/${SITE_PATH}/scaffold`, async (c) => {
    brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    // `buildPages` adds pages and clears none, so running it twice for one request would double
    // them.
    oncePerRequestKey(c, world, () => buildPages(world, site, site.settings.structural_template));
    return c.json({ data: showSite(world, site) });
  });

  app.post("/api/brands/:brandId/site-starts", async (c) => {
    const brand = brandFor(c, "brand.manage");
    const sent = await readAttributes<AiStart>(c);
    const { source = "events", url = "", flyer_url = "", description = "" } = sent;
    // The source picks the one value that has to be there. A source of "document" without a
    // `flyer_url` finds "" and is refused. "events" finds undefined, which isn't "", so nothing is
    // missing.
    const missing = { url, document: flyer_url, description }[source] === "";
    refuseFields({ [source === "document" ? "flyer_url" : source]: missing && "Required" });
    const start = oncePerRequestKey(
      c,
      world,
      () => {
        // An absent name joins as an empty string. The flyer's address isn't looked at.
        const fate = fateOf([url, description, sent.name].join(" "));
        const row = starts(world).create({ brandId: brand.id, startedAt: world.now().getTime(), siteId: null, fate });
        const { clock } = world;
        // The website appears after four seconds, when the stage turns to "building". This happens
        // whatever the fate, so a failed start has a website too.
        clock.after(2 * STAGE_MS, () => {
          // Events that are unknown or belong to another brand are dropped without an error. If
          // none is left, the website chooses its events by itself ("auto").
          const events = (sent.event_ids ?? []).map(String).filter((id) => world.events.find(id)?.ownerId === brand.id);
          const settings = { events_source: events.length ? "selected" : "auto" };
          const name = sent.name?.trim() || brand.displayName;
          const site = makeSite(world, { brandId: brand.id, name, locale: languageFor(c), settings });
          for (const [place, id] of events.entries())
            chosenEvents(world).create({ ...chosen("", site.id, id, place), brandId: brand.id });
          buildPages(world, site, sent.structural_template ?? "venue");
          row.siteId = site.id;
        });
        // At eight seconds the stage turns to "reviewing", so the texts are there before the start
        // reads as completed at ten.
        clock.after(4 * STAGE_MS, () => {
          if (fate) return;
          // The body is HTML, so what the user typed and the brand's name are escaped before they
          // go in.
          const body = `<p>${escapeHtml(description || `Welcome to ${brand.displayName}.`)}</p>`;
          const subheading = "Everything we have planned, in one place.";
          // `siteId` is set by the timer at four seconds, which has to run before this one.
          writeTexts(world, sites(world).find(row.siteId!)!, { subheading, body });
        });
        return row;
      },
      sent,
    );
    return c.json({ data: showStart(world, start) }, 201);
  });
  app.get("/api/brands/:brandId/site-starts/:id", (c) => {
    const brand = brandFor(c, "brand.manage");
    const start = starts(world).find(c.req.param("id"));
    // A start of another brand gets the same answer as one that doesn't exist.
    if (start?.brandId !== brand.id) throw new Refusal(404, "There is no such start");
    return c.json({ data: showStart(world, start) });
  });

  const siteOf = (eventId: string) => sites(world).all(({ event_id }) => event_id === eventId)[0];

  app.get("/api/events/:eventId/site", (c) => {
    const event = eventFor(c, "event.manage");
    const site = siteOf(event.id);
    return c.json({
      data: {
        site: site ? showSite(world, site) : null,
        can_create: true,
        event_site_supported: true,
        platform_name: "Kestrune",
        can_manage_presets: may(world, userOf(c, world), "brand.manage", event.ownerId),
      },
    });
  });
  app.post("/api/events/:eventId/site", async (c) => {
    const event = eventFor(c, "event.manage");
    const sent = await readAttributes<{ start?: string; template_key?: string }>(c);
    const existing = siteOf(event.id);
    // An event keeps the website it has: asking again returns it with status 200 and ignores the
    // template and the start that were sent.
    if (existing) return c.json({ data: { site: showSite(world, existing), existing: true } });
    const site = makeSite(world, {
      brandId: event.ownerId,
      name: event.displayName,
      event_id: event.id,
      locale: languageFor(c),
      settings: { events_source: "selected" },
    });
    chosenEvents(world).add({ ...chosen(`${site.id}01`, site.id, event.id), brandId: site.brandId });
    // The pages must be built before the texts are written, as `writeTexts` fills blocks and makes
    // none.
    buildPages(world, site, sent.template_key ?? "event_concert");
    const { line, about, address } = textsAbout(world, event);
    writeTexts(world, site, { subheading: line, body: about, address });
    // `fill` sets its "running" state before it returns, so the answer below already carries it.
    if (sent.start === "ai") fill(world, site);
    return c.json({ data: { site: showSite(world, site), existing: false, ai_fill: site.settings.ai_fill } }, 201);
  });
}

/** Orin writes the texts of an event's new website. */
function fill(world: World, site: SiteRow): void {
  const requested = world.now().getTime();
  const state = { requested_at: toApiTime(requested), slow_at: toApiTime(requested + 2 * FILL_MS) };
  // Both calls share `state`, so the times stay those of the request while the status moves on.
  // Each call raises the website's lock version.
  const tell = (status: string) => {
    site.settings = { ...site.settings, ai_fill: { ...state, status } };
    site.lock_version++;
  };
  tell("running");
  const fate = fateOf(site.name);
  // The state then stays "running", and `slow_at` passes with no timer to end it.
  if (fate === "hangs") return;
  world.clock.after(FILL_MS, () => {
    if (fate === "fails") return tell("failed");
    const event = world.events.find(site.event_id!)!;
    // The event is read anew when the timer runs. The invitation replaces the body if that still
    // equals this `about` or is empty.
    const { about, invitation } = textsAbout(world, event);
    writeTexts(world, site, { body: invitation, url: event.imageURL ?? undefined }, about);
    tell("completed");
  });
}
