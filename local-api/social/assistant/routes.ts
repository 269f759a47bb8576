/*
 * Adds the HTTP routes for the assistant's suggestions and for its settings. Suggestions can be
 * listed, summed up, and approved, dismissed or undone, one at a time or, for approving and
 * dismissing, in bulk; the work itself is done by functions that return the changes to a row. A
 * lock_version on rows and settings lets a change be turned down when it was based on an older
 * state. The second part also starts the jobs, on request or after a fan's comment, with a short
 * delay on the world's clock.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { pageOf, paged } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { brandFor, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { isCancelled, isDayUnknown, isPublic } from "../../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { UserRow } from "../../world.ts";
import { listenToFans } from "../network/fan-acts.ts";
import { JOBS } from "./ideas.ts";
import { actionsOn, approve, dismiss, look, settingsOf, suggestions, undo } from "./suggestions.ts";
import type { Edits, SuggestionRow } from "./suggestions.ts";

const ASSISTANT = "brand/:brandId/social/assistant";
const PATH = `${ASSISTANT}/suggestions`;
const RIGHT = "brand.social.assistant";

/** The latest come first: those that wait by when they were made, the others by when they were decided. */
const placeOf = ({ decided_at, created_at, id }: SuggestionRow) => `${decided_at ?? created_at} ${id.padStart(9, "0")}`;

const addSuggestions: AddRoutes = (api) => {
  const { app, world } = api;

  // Adds to a row what a client needs to show it. The row is spread first so that the numeric id
  // replaces the string one. The actions depend on the user, so the same row can look different to
  // two people.
  function show(row: SuggestionRow, user: UserRow) {
    const event = world.events.find(row.event_id ?? undefined);
    const decider = world.users.find(row.decided_by_customer_id ?? undefined);
    return {
      ...row,
      id: Number(row.id),
      brand_id: Number(row.brandId),
      event_name: event?.displayName ?? null,
      timezone: event?.timezone ?? null,
      decided_by: decider && { id: Number(decider.id), display_name: nameOf(decider) },
      available_actions: actionsOn(world, row, user),
      last_transition: row.transitions.at(-1) ?? null,
    };
  }

  app.get(`/api/${PATH}`, (c) => {
    const brand = brandFor(c, RIGHT);
    const user = userFor(c, RIGHT, brand.id);
    // The cursor is taken out because the list is already cut to the rows after it before pageOf
    // sees it.
    const { cursor, ...query } = c.req.query();
    // Each filter takes a list with commas: "pending,failed" keeps rows of either status. A filter
    // that is absent or empty lets every row through.
    const names = ["status", "kind", "event_id", "account_id"] as const;
    const found = suggestions(world)
      .all((row) => row.brandId === brand.id)
      .filter((row) => names.every((name) => !query[name] || query[name].split(",").includes(String(row[name]))))
      .toSorted((a, b) => (placeOf(a) < placeOf(b) ? 1 : -1));
    // Rows that are decided meanwhile leave the list, so that a page starts after a row and not at a place.
    const rest = cursor ? found.filter((row) => placeOf(row) < cursor) : found;
    const page = pageOf(rest, query, 25);
    const rows = page.rows.map((row) => show(row, user));
    // The cursor is the place of the last row shown, time and padded id together, so rows with the
    // same time still have a fixed order. Padding makes id 12 come after id 9 when compared as
    // text.
    return c.json(paged.cursor({ ...page, rows, nextCursor: page.hasMore ? placeOf(page.rows.at(-1)!) : null }));
  });

  // A milestone falls three days before an event starts, and only those still ahead count. An
  // event in five days is due in two; one that starts in two days is left out. The nearest three
  // remain.
  const nextMilestones = (brandId: string) =>
    world.events
      .all(({ ownerId, status, startDate }) => ownerId === brandId && status === "published" && !!startDate)
      .filter((event) => !isCancelled(event) && !isDayUnknown(event) && isPublic(event))
      .map((event) => ({ event, due: Number(momentAt(event, event.startDate!)) - 3 * DAY }))
      .filter(({ due }) => due > Number(world.now()))
      .toSorted((a, b) => a.due - b.due)
      .slice(0, 3)
      .map(({ event: { id, displayName, timezone }, due }) => ({
        event_id: Number(id),
        event_name: displayName,
        milestone: "last_chance",
        due_at: toApiTime(due),
        timezone,
      }));

  app.get(`/api/${PATH}/summary`, (c) => {
    const brand = brandFor(c, RIGHT);
    const own = suggestions(world).all((row) => row.brandId === brand.id);
    const pending = own.filter(({ status }) => status === "pending");
    // Applied with no decider means that the assistant acted by itself. Applied rows carry a
    // decided_at, so the fallback only satisfies the type.
    const byItself = own.filter(
      ({ status, decided_by_customer_id, decided_at }) =>
        status === "applied" &&
        !decided_by_customer_id &&
        fromApiTime(decided_at ?? "") > Number(world.now()) - 7 * DAY,
    );
    // Three posts and one reply give { post: 3, reply: 1 }. A kind with nothing pending has no
    // entry at all, rather than a zero.
    const counts = [...groupBy(pending, ({ kind }) => kind)].map(([kind, rows]) => [kind, rows.length]);
    return c.json({
      data: {
        pending: pending.length,
        pending_by_kind: Object.fromEntries(counts),
        auto_applied_last_7_days: byItself.length,
        next_milestones: nextMilestones(brand.id),
      },
    });
  });

  // Only reading is opened here. Changes to a suggestion go through the actions added below, so
  // that its status and its effects move together.
  const { addAction } = addResource(api, {
    path: PATH,
    table: suggestions,
    may: RIGHT,
    only: ["read"],
    version: "lock_version",
    show: (row, { user }) => show(row, user),
  });
  // Asks only whether the user has any action left on the row. Whether this particular action fits
  // the row's status is checked by approve, dismiss and undo themselves, which refuse with 422.
  const refuseOthers = (row: SuggestionRow, user: UserRow, action: string) => {
    if (!actionsOn(world, row, user).length) throw new Refusal(403, `Your role can't ${action} this`);
  };
  // The keys become the names of the actions. The three share their first parameters, so one loop
  // serves them; edits matter to approve alone.
  const ACTIONS = { approve, dismiss, undo };
  for (const [name, act] of Object.entries(ACTIONS))
    addAction(name, (row, { user, sent }) => {
      refuseOthers(row, user, name);
      return act(world, row, user, sent.edits as Edits | undefined);
    });

  app.post(`/api/${PATH}/bulk`, async (c) => {
    const brand = brandFor(c, RIGHT);
    const user = userFor(c, RIGHT, brand.id);
    const sent = await readAttributes<{ action: "approve" | "dismiss"; items: { id: number; lock_version: number }[] }>(
      c,
    );
    // Handed over as a function so that oncePerRequestKey decides whether it runs. Each item gets
    // its own outcome, and a refused one doesn't stop those after it.
    const carryOut = () => ({
      data: {
        results: sent.items.map(({ id, lock_version }) => {
          const row = suggestions(world).find(id);
          // A suggestion of another brand gets the same answer as one that doesn't exist, so the
          // reply doesn't give away that it is there.
          if (row?.brandId !== brand.id) return { id, outcome: "not_found", item: null };
          let outcome = row.lock_version === lock_version ? "done" : "conflict";
          try {
            refuseOthers(row, user, sent.action);
            // The action returns changes and the row is written only after it has returned, so a
            // refusal leaves the row's status and version alone. A row at version 4 goes to 5.
            if (outcome === "done")
              Object.assign(row, ACTIONS[sent.action](world, row, user), { lock_version: lock_version + 1 });
          } catch (failure) {
            // Only refusals become an outcome. Any other error ends the whole request.
            if (!(failure instanceof Refusal)) throw failure;
            outcome = "refused";
          }
          // The row goes back as it stands now, so after a conflict the client already has the
          // current version.
          return { id, outcome, item: show(row, user) };
        }),
      },
    });
    return c.json(oncePerRequestKey(c, world, carryOut, sent));
  });
};

const addSettings: AddRoutes = ({ app, world }) => {
  const path = `/api/${ASSISTANT}/settings`;
  const show = (brandId: string) => {
    const { jobs, lock_version } = settingsOf(world, brandId);
    return { jobs, lock_version };
  };
  app.get(path, (c) => c.json({ data: show(brandFor(c, RIGHT).id) }));
  app.patch(path, async (c) => {
    // Changing the settings needs a different right from reading them.
    const brand = brandFor(c, "brand.social.accounts");
    const row = settingsOf(world, brand.id);
    const { jobs, lock_version } = await readAttributes<Partial<typeof row>>(c);
    // A request without a lock_version ends here too, as undefined never equals the stored number.
    // The refusal carries the current settings, so the client can start again from them.
    if (lock_version !== row.lock_version)
      throw new Refusal(409, "Somebody else has changed this", {
        data: show(brand.id),
        beside: { error: "version_conflict" },
      });
    // Jobs are merged by name: sending only fan_replies leaves the modes of the others as they
    // were.
    Object.assign(row, { jobs: { ...row.jobs, ...jobs }, lock_version: lock_version + 1 });
    return c.json({ data: show(brand.id) });
  });

  app.post(`/api/${ASSISTANT}/run`, async (c) => {
    const brand = brandFor(c, RIGHT);
    const sent = await readAttributes<{ job?: string }>(c);
    const job = JOBS.find((each) => each === sent.job);
    if (!job) throw new Refusal(422, "The assistant has no such job");
    // The answer goes out before the job has run, so new suggestions show up only in a later read
    // of the list.
    world.clock.after(4 * SECOND, () => look(world, brand.id, job));
    return c.body(null, 204);
  });

  // A fan's comment sets the assistant to work at once.
  listenToFans(world, ({ type, account }) => {
    if (type !== "comment") return;
    // Only these two jobs read comments. The mode is looked at when the comment arrives, not when
    // the delayed job starts.
    for (const job of ["fan_replies", "comment_safety"] as const)
      if (settingsOf(world, account.brandId).jobs[job]!.mode !== "off")
        world.clock.after(3 * SECOND, () => look(world, account.brandId, job));
  });
};

export const assistantRoutes: AddRoutes[] = [addSuggestions, addSettings];
