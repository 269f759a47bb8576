/*
 * Serves the organisers' side of applications: the collection with its actions, scoring by the
 * team, the review set-up and the import of a speaker. What an application shows beyond its own
 * fields is worked out from the reviews and from the records made on accepting. Scores and writes
 * about reviewers run once for each request key, and their answer is built afterwards from the
 * current state. The settings are guarded by a version number instead. Links belong to a reviewer
 * and are stopped before that reviewer is removed or gets a new one.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { forms, submissionsOf } from "../../events/forms/records.ts";
import { nameOf } from "../../names.ts";
import { SHOP_PATH } from "../../outside/checkout.ts";
import { links, makeLink, stateOfLink, stopLink, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { toIso } from "../../times.ts";
import { announce } from "../../workspace/changes.ts";
import { addCollection, enter } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import {
  APPLICATION,
  applicationFields,
  applicationReviewers,
  applicationReviews,
  applications,
  isOpen,
  reviewSettings,
  scoreApplication,
  withEntry,
  type ApplicationRow,
  type ReviewerRow,
} from "../applications.ts";
import { accept, madeOf, missingOf, type AcceptValues } from "./accepting.ts";
import { read } from "./apply.ts";
import { readSpeaker } from "./read-speaker.ts";

/**
 * The prefix keeps users apart from invited reviewers, whose ids are plain numbers: user 7 is
 * "team-7", reviewer 7 is not.
 */
const asReviewer = (user: UserRow) => `team-${user.id}`;

/**
 * Scores of 2, 5 and 5 give a count of 3, an average of 4 and a spread of 3. Without reviews the
 * average is null, not a division by zero, and a spread needs at least two scores. What counts as
 * `mine` depends on who asks.
 */
function reviewsOf(world: World, { id }: ApplicationRow, user: UserRow) {
  const list = applicationReviews(world).all(({ applicationId }) => applicationId === id);
  const scores = list.map(({ score }) => score);
  const own = list.find(({ reviewerId }) => reviewerId === asReviewer(user));
  return {
    mine: own ? { score: own.score, comment: own.comment } : null,
    count: list.length,
    average: list.length ? sum(list, ({ score }) => score) / list.length : null,
    spread: list.length > 1 ? Math.max(...scores) - Math.min(...scores) : null,
    list: list.map(({ reviewerId, name, score, comment, at, via, changed }) => ({
      reviewer_id: reviewerId,
      name,
      score,
      comment,
      at,
      via,
      changed,
    })),
  };
}

/**
 * "accepted" is left out on purpose: that status comes with a booking and an advance, so it has to
 * go through the accept action.
 */
const STATUSES = ["submitted", "in_review", "rejected"];

export function addApplicationRoutes(api: Api): void {
  const { app, world } = api;

  const resource = addCollection(api, {
    path: "applications",
    kind: APPLICATION,
    section: "cfp",
    table: applications,
    fields: applicationFields,
    readers: "event.edit",
    // Worked out from other tables for the user who asks, and not part of the application's own
    // fields.
    also: (_, row, user) => ({
      person: { name: row.speaker_name },
      reviews: reviewsOf(world, row, user),
      made: madeOf(world, row),
      missing: missingOf(world, row),
    }),
    // An act may leave out its title, since its booking then takes the speaker's name. Everything
    // else needs one for the programme.
    check: ({ kind, title, speaker_name }) => ({
      title: kind !== "act" && !title.trim() && "Required",
      speaker_name: !speaker_name.trim() && "Required",
    }),
    onCreate: (row) => read(world, row),
    // Reviews point to their application and would be left without one. The booking, offer,
    // session and advance made from it are not removed here.
    onRemove({ id }) {
      for (const review of applicationReviews(world).all(({ applicationId }) => applicationId === id))
        applicationReviews(world).remove(review.id);
    },
  });

  // An accepted application can be moved back too. Its records and their ids stay, so accepting it
  // again picks them up and doesn't make them twice.
  resource.addAction("move", (row, { user, sent }) => {
    const { status, reason = null } = sent as { status: string; reason?: string | null };
    // The cast above checks nothing at run time, so this list is what keeps an unknown status out.
    refuseFields({ status: !STATUSES.includes(status) && "Choose a status" });
    const step = { kind: "status_changed", to: status, actor_kind: "user", actor_name: nameOf(user), reason };
    return { status, ...withEntry(world, row, step) };
  });
  resource.addAction(
    "accept",
    (row, { user, sent }) => accept(world, row, sent as AcceptValues, user),
    undefined,
    (application) => ({
      data: { application },
    }),
  );
  resource.addAction("read", (row) => read(world, row));
  app.post("/api/event/:eventId/applications/:id/score", async (c) => {
    const row = await resource.rowFor(c);
    const sent = await readAttributes<{ score: number; comment?: string | null }>(c);
    const user = userFor(c, "signedIn");
    const by = { reviewerId: asReviewer(user), name: nameOf(user), via: "team" };
    // The body is read beforehand because the work inside is synchronous. The answer below is
    // built outside it, so it shows the reviews as they are now.
    oncePerRequestKey(c, world, () => scoreApplication(world, row, by, sent, user), sent);
    return c.json({ data: { reviews: reviewsOf(world, row, user) } });
  });

  // The set-up: the forms in which people apply, and who scores what they send.
  const path = "/api/event/:eventId/application-review";
  // The first request for an event creates its settings, even when it only reads. What comes back
  // is the stored row itself, which the settings route changes in place.
  const settingsOf = (eventId: string) =>
    reviewSettings(world).all((row) => row.eventId === eventId)[0] ??
    reviewSettings(world).create({
      eventId,
      guide: null,
      hide_names: false,
      version: 1,
      created_at: toIso(world.now()),
      updated_at: toIso(world.now()),
    });
  // Ended and stopped links are included; whoever needs one that works asks workingLinkOf.
  const linksOf = ({ id, eventId }: ReviewerRow): LinkRow[] =>
    links(world).all((link) => link.kind === "review" && link.eventId === eventId && link.subjectId === id);
  const workingLinkOf = (reviewer: ReviewerRow) =>
    linksOf(reviewer).find((link) => stateOfLink(world, link) === "active");

  function shown(c: Context, eventId: string) {
    const { guide, hide_names, version } = settingsOf(eventId);
    // Progress is counted among open applications alone, so `scored` can't exceed `open`: with 12
    // open and 5 of them scored, a review of a closed one doesn't count.
    const open = applications(world).all((row) => row.eventId === eventId && isOpen(row));
    return {
      settings: { guide, hide_names, version },
      forms: forms(world)
        .all((form) => form.eventId === eventId && /^(act|talk)_application$/.test(form.routing?.destination ?? ""))
        .map((form) => ({
          id: form.id,
          title: form.title,
          url: new URL(`${SHOP_PATH}/form/${form.slug}`, c.req.url).href,
          answers: submissionsOf(world, form).length,
        })),
      reviewers: applicationReviewers(world)
        .all((row) => row.eventId === eventId)
        .map((reviewer) => {
          // Only the link's times go into the answer. Its id, which is its path, is left out and
          // goes to the reviewer by email.
          const link = workingLinkOf(reviewer);
          return {
            id: Number(reviewer.id),
            name: reviewer.name,
            email: reviewer.email,
            scored: open.filter(({ id }) => applicationReviews(world).find(`${id}/${reviewer.id}`)).length,
            open: open.length,
            link: link && {
              ends_at: link.endsAt && toIso(link.endsAt),
              opened_at: link.openedAt && toIso(link.openedAt),
            },
          };
        }),
    };
  }

  app.get(path, (c) => c.json({ data: shown(c, eventFor(c, "event.edit").id) }));
  app.patch(`${path}/settings`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const sent = await readAttributes<{ guide?: string | null; hide_names?: boolean; expected_version?: number }>(c);
    const row = settingsOf(id);
    // Two people load version 3. The first to save makes it 4; the second still sends 3 and is
    // refused, with the current settings to go on from. Sending no version is refused as well.
    if (sent.expected_version !== row.version)
      throw new Refusal(409, "Somebody else has changed this", {
        code: "version_conflict",
        data: shown(c, id).settings,
      });
    // Defaults stand in only for what wasn't sent: a guide of null clears it, a missing one keeps
    // it.
    const { guide = row.guide, hide_names = row.hide_names } = sent;
    Object.assign(row, { guide, hide_names, version: row.version + 1 });
    announce(world, "application_reviewer", { before: row, after: row });
    return c.json({ data: shown(c, id) });
  });

  const reviewerFor = (c: Context, eventId: string): ReviewerRow => {
    const row = applicationReviewers(world).find(c.req.param("id"));
    // A reviewer of another event gets the same answer as one who doesn't exist, so rights in one
    // event don't reach into the next.
    if (row?.eventId !== eventId) throw new Refusal(404, "This reviewer isn't there any more");
    return row;
  };
  /** A write about the reviewers, carried out once for each request key. */
  const write =
    (act: (asked: { eventId: string; c: Context; user: UserRow }, sent: Record<string, string>) => void) =>
    async (c: Context) => {
      // Rights are checked before the body is read, and both before `act`, which has to be
      // synchronous: nothing here would wait for a promise.
      const eventId = eventFor(c, "event.edit").id;
      const sent = await readAttributes<Record<string, string>>(c);
      oncePerRequestKey(c, world, () => act({ eventId, c, user: userFor(c, "signedIn") }, sent), sent);
      return c.json({ data: shown(c, eventId) });
    };
  const stop = (reviewer: ReviewerRow) => linksOf(reviewer).forEach((link) => stopLink(world, link));

  app.post(
    `${path}/reviewers`,
    write(({ eventId, user }, { name = "", email = "" }) => {
      // Counts within this event only, so one person can review several. Case and outer spaces
      // make no difference.
      const isKnown = applicationReviewers(world).all(
        (row) => row.eventId === eventId && row.email?.toLowerCase() === email.trim().toLowerCase(),
      ).length;
      // An address that isn't one is reported as such first; "They review already" is reached only
      // by a well-formed one.
      refuseFields({
        name: !name.trim() && "Required",
        email:
          (!/^\S+@\S+\.\S+$/.test(email.trim()) && "Enter an email address") || (!!isKnown && "They review already"),
      });
      const values = { eventId, name: name.trim(), email: email.trim() };
      enter(world, "application_reviewer", applicationReviewers, values, user);
    }),
  );
  app.delete(
    `${path}/reviewers/:id`,
    write(({ eventId, c, user }) => {
      const reviewer = reviewerFor(c, eventId);
      // Removing the reviewer doesn't touch the links here, so they are stopped first. The reviews
      // already given are left alone.
      stop(reviewer);
      applicationReviewers(world).remove(reviewer.id);
      announce(world, "application_reviewer", { before: reviewer }, user);
    }),
  );
  app.post(
    `${path}/reviewers/:id/link`,
    write(({ eventId, c }) => {
      const reviewer = reviewerFor(c, eventId);
      // Has to come before makeLink: it stops every link of this reviewer, so afterwards it would
      // stop the new one too.
      stop(reviewer);
      // The email below names the same 30 days in words; change both together.
      const endsAt = new Date(+world.now() + 30 * DAY);
      const link = makeLink(world, { kind: "review", eventId, subjectId: reviewer.id, person: reviewer.name, endsAt });
      sendEventEmail(world, eventId, {
        to: reviewer.email!,
        subject: `Applications to score for ${world.events.find(eventId)!.displayName}`,
        text: `Hello ${reviewer.name.split(" ")[0]},\n\nThis link is yours alone. It works for 30 days.`,
        link: { label: "Open the applications", path: `/${link.id}` },
      });
    }),
  );
  // The reviewer and their scores stay. Without any links this does nothing and still answers with
  // the set-up.
  app.delete(
    `${path}/reviewers/:id/link`,
    write(({ eventId, c }) => stop(reviewerFor(c, eventId))),
  );

  app.post("/api/event/:eventId/speaker-import", async (c) => {
    // Called for its check alone. Nothing is stored by this route: what was read goes back to the
    // caller.
    eventFor(c, "event.edit");
    return c.json(readSpeaker(await readAttributes<{ url?: string; text?: string }>(c)));
  });
}
