/*
 * Keeps the ideas for a website and lets users apply, dismiss, undo and restore them. check()
 * compares fresh findings with the stored ideas: it renews those that still hold, drops open ones
 * that don't, adds new ones and carries out what the site's autopilot allows. It runs on the first
 * look after a publishing or on a new day, when somebody asks for it, and before an idea is
 * applied. The functions that change the site stay in the stored finding and putBack, while show()
 * passes on plain data.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { addResource, type Asked } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { knownEventsOf, upcomingOf } from "../events/site-events.ts";
import { sites, type SiteRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { findIdeas, writeMissingTexts, type Finding, type PutBack } from "./find-ideas.ts";

const CHECK_MS = 4 * SECOND;
const MOST_OPEN = 20;

interface IdeaRow {
  id: string;
  brandId: string;
  siteId: string;
  /**
   * Replaced by check() while the idea is open or dismissed, so that its texts and functions fit
   * the site as it is now.
   */
  finding: Finding;
  status: "open" | "applied" | "dismissed";
  source: string;
  created_at: string;
  decided_at: string | null;
  decided_by: { id: number; name: string } | null;
  /**
   * Null until the idea is carried out, and again once that is undone.
   */
  putBack: PutBack | null;
}
const ideas = table<IdeaRow>();

/** When Orin last looked at a site, by its id: she comes back after a publishing and every night. */
const checks = table<{ id: string; occasion: string; isRunning: boolean }>();

/** What she may do by herself, where the site's settings let her. */
const AUTOPILOT: Partial<Record<string, string>> = {
  event_not_listed: "list_new_events",
  media_missing_alt: "alt_text",
};

/**
 * Tells whether two findings are the same idea. An event that goes from 85 to 90 percent sold
 * keeps its key, since percent_sold isn't part of it.
 */
const keyOf = ({ kind, target, params }: Finding) => JSON.stringify([kind, target, params?.field, params?.question]);

const settled = () => new Refusal(409, "Somebody has already decided on this idea", { code: "idea_decided" });

/**
 * Without a user, as on autopilot, decided_by stays null.
 */
function decide(world: World, idea: IdeaRow, status: "applied" | "dismissed", user?: UserRow): void {
  const decided_by = user ? { id: Number(user.id), name: nameOf(user) } : null;
  Object.assign(idea, { status, decided_at: toApiTime(world.now()), decided_by });
}

/** Whether Orin may carry an idea out by herself. Of the events she lists those that have come since her last visit. */
function isForAutopilot(site: SiteRow, { kind, target, apply }: Finding, newEvents: string[]): boolean {
  const { autopilot } = site.settings as { autopilot?: Record<string, unknown> };
  // The switch has to be exactly true, and an idea that only the user can carry out never
  // qualifies.
  const isOn = !!apply && autopilot?.[AUTOPILOT[kind] ?? ""] === true;
  return isOn && (kind !== "event_not_listed" || newEvents.includes(target!.shop_product_id!));
}

/** Adds what is new, and drops the open ideas that have settled themselves. */
function check(world: World, site: SiteRow, isFilling = false): void {
  const found = findIdeas(world, site);
  const texts = writeMissingTexts(world, site);
  // The missing texts belong here even when nobody asked to fill the site; otherwise an ordinary
  // check would drop the open ones from an earlier filling.
  const current = new Map([...found, ...texts].map((finding) => [keyOf(finding), finding]));
  // Dismissed ideas are included, which keeps them from being suggested again. Applied ones
  // aren't, so the same thing can come up anew.
  const pending = ideas(world).all(({ siteId, status }) => siteId === site.id && status !== "applied");
  for (const idea of pending) {
    const finding = current.get(keyOf(idea.finding));
    if (finding) idea.finding = finding;
    else if (idea.status === "open") ideas(world).remove(idea.id);
  }
  const known = new Set(pending.map(({ finding }) => keyOf(finding)));
  const seen = knownEventsOf(world, site.id);
  const upcoming = upcomingOf(world, site.brandId).map(({ id }) => id);
  // On the first visit nothing counts as new, or the autopilot would list every upcoming event at
  // once. Later, with 4 and 7 seen and 4, 7 and 9 upcoming, 9 is new. This has to be worked out
  // before the next line marks them all as seen.
  const newEvents = seen.size ? upcoming.filter((id) => !seen.has(id)) : [];
  for (const id of upcoming) seen.add(id);
  const own = { brandId: site.brandId, siteId: site.id, status: "open", created_at: toApiTime(world.now()) } as const;
  for (const finding of isFilling ? [...found, ...texts] : found) {
    if (known.has(keyOf(finding))) continue;
    const undecided = { source: "analyser", decided_at: null, decided_by: null, putBack: null };
    const idea = ideas(world).create({ ...own, ...undecided, finding });
    if (!isForAutopilot(site, finding, newEvents)) continue;
    // Nobody edits the texts on autopilot, so the proposed ones are used as they are.
    Object.assign(idea, { source: "autopilot", putBack: finding.apply!(finding.after ?? {}) });
    decide(world, idea, "applied");
  }
}

function show({ id, siteId, finding, putBack, ...idea }: IdeaRow) {
  // Findings leave out what they don't need, and these defaults fill the gaps for the answer.
  const { kind, category, priority = "medium", params = {}, target = {}, before = {}, after = {}, apply } = finding;
  return {
    ...idea,
    id: Number(id),
    site_id: Number(siteId),
    kind,
    category,
    priority,
    params,
    target,
    proposal: {
      operations: apply ? [{ type: kind }] : [],
      preview: { before, after },
      editable: finding.editable ?? [],
    },
    can_undo: idea.status === "applied" && !!putBack?.isOpen(),
  };
}

export function addIdeaRoutes(api: Api): void {
  const { app, world } = api;
  const path = `${SITE_PATH}/ideas`;
  const siteOf = (siteId: string) => sites(world).find(siteId)!;

  function apply(idea: IdeaRow, user: UserRow, texts: Record<string, string> = {}): void {
    // Whatever it is about may have changed since.
    check(world, siteOf(idea.siteId));
    // Read after the check, which may have given the idea a new finding.
    const { after = {}, editable = [], apply: carryOut } = idea.finding;
    // The check may also have removed the idea. The object in hand still says "open" then, so the
    // table has to be asked.
    if (idea.status !== "open" || !ideas(world).find(idea.id) || !carryOut) throw settled();
    // Texts under other names are ignored. With a proposed bio and "bio" editable, a sent bio
    // replaces it, while a sent slug is dropped.
    const own = Object.entries(texts).filter(([key]) => editable.includes(key));
    idea.putBack = carryOut({ ...after, ...Object.fromEntries(own) });
    decide(world, idea, "applied", user);
  }

  const lastCheckOf = ({ id }: SiteRow) =>
    checks(world).find(id) ?? checks(world).add({ id, occasion: "", isRunning: false });

  app.get(`/api/${path}`, (c) => {
    brandFor(c, "brand.manage");
    const site = siteOf(c.req.param("siteId"));
    // Changes with each publishing and each day, so the first request after either looks at the
    // site again.
    const occasion = `${site.published_snapshot_id} ${toApiTime(world.now()).slice(0, 10)}`;
    const last = lastCheckOf(site);
    if (last.occasion !== occasion) check(world, site);
    // Comes after the check, so if that fails, the next request tries again.
    last.occasion = occasion;
    const open = ideas(world).all(({ siteId, status }) => siteId === site.id && status === "open");
    const items = open.slice(0, MOST_OPEN).map(show);
    return c.json({ data: { items, run_pending: last.isRunning, limit: MOST_OPEN } });
  });

  for (const task of ["check", "fill"])
    app.post(`/api/${path}/${task}`, (c) => {
      brandFor(c, "brand.manage");
      const site = siteOf(c.req.param("siteId"));
      const run = lastCheckOf(site);
      run.isRunning = true;
      // The answer goes out at once, and the work follows on the world's clock. Until then, the
      // list of ideas says run_pending.
      world.clock.after(CHECK_MS, () => {
        check(world, site, task === "fill");
        run.isRunning = false;
      });
      return c.json({ data: { run_pending: true } }, 202);
    });

  addResource(api, {
    path: `${path}/decided`,
    table: ideas,
    may: "brand.manage",
    only: ["list"],
    perPage: 20,
    // Every row that gets to the sorting has been decided on, and so has a time. The latest
    // decision comes first.
    arrange: (rows) =>
      rows
        .filter(({ status }) => status !== "open")
        .toSorted((one, other) => other.decided_at!.localeCompare(one.decided_at!)),
    show,
  });
  const resource = addResource(api, { path, table: ideas, may: "brand.manage", only: [], show });
  resource.addAction("apply", (idea, { user, sent }: Asked) =>
    apply(idea, user, sent.texts as Record<string, string> | undefined),
  );
  resource.addAction("dismiss", (idea, { user }) => {
    if (idea.status !== "open") throw settled();
    decide(world, idea, "dismissed", user);
  });
  resource.addAction("undo", (idea) => {
    // An idea that was never carried out, or is already undone, has no way back.
    if (!idea.putBack) throw settled();
    // Asked again at this moment, because the site may have changed since can_undo was shown.
    if (!idea.putBack.isOpen()) throw new Refusal(409, "This has been changed again since", { code: "idea_outdated" });
    idea.putBack.go();
    return { status: "open", decided_at: null, decided_by: null, putBack: null };
  });
  // Dismissed ideas stay in the table and are kept up to date by check(), so clearing the decision
  // is enough.
  resource.addAction("restore", () => ({ status: "open", decided_at: null, decided_by: null }));
}
