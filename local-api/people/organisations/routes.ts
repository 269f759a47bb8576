/*
 * Serves the team's side of organisations: the collection itself, their history, their allowances
 * of passes and the link to their own page. Allowances and open tasks are worked out from groups
 * and passes on each reading, not stored. Routes find their organisation with rowFor, and those
 * that change something also write a step with remember, which announces the organisation as
 * changed. Listening for a new name keeps the badges in step.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { askedOf, stillOwes } from "../../artists/requests/file-requests.ts";
import { typeOf } from "../../desks/pass-card.ts";
import { inFull } from "../../events/event-day.ts";
import { stateOfLink, stopLink } from "../../portals/links.ts";
import { isClosed } from "../../portals/organisation/opened.ts";
import { countUnanswered } from "../../portals/organisation/supplies.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { toApiTime } from "../../times.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { World } from "../../world.ts";
import { organisationFields, organisations, type OrganisationRow } from "../organisations.ts";
import { namedIn, passGroupFields, passGroups } from "../passes.ts";
import { historyOf, remember } from "./history.ts";
import { linkTo, newLinkTo, workingLinkTo } from "./page-link.ts";

/**
 * Rows have text ids, but a group refers to its organisation by number, hence the conversion.
 */
export const groupsOf = (world: World, { id }: { id: string }) =>
  passGroups(world).all(({ organisation_id }) => organisation_id === Number(id));

const allowancesOf = (world: World, organisation: OrganisationRow) =>
  groupsOf(world, organisation).map(({ id, name, credential_id, quota, cutoff_at, version }) => {
    const named = namedIn(world, id).length;
    // With a quota of 10 and 3 named, 7 remain. More names than the quota give 0, not a negative
    // number, and no quota gives null, which means no limit and not that nothing is left.
    const remaining = quota === null ? null : Math.max(0, quota - named);
    return { group_id: Number(id), name, credential_id, quota, cutoff_at, version, named, remaining };
  });

/** What the organisation still has to do, for the team and for its own page: nothing once that is closed. */
export function stillNeededFrom(world: World, organisation: OrganisationRow) {
  if (isClosed(world, organisation)) return [];
  const allowances = allowancesOf(world, organisation);
  // A group without a quota has no number to reach, so it asks for nothing. A full group stays in
  // the list as done.
  const names = allowances
    .filter(({ quota }) => quota !== null)
    .map(({ group_id, remaining, cutoff_at }) => ({
      key: `names-${group_id}`,
      label_key: "stillNeeded.names",
      params: { count: remaining },
      done: !remaining,
      due_at: cutoff_at,
    }));
  const people = groupsOf(world, organisation).flatMap(({ id }) => namedIn(world, id));
  // A photo is asked for only where the pass's type prints one; a pass without a known type is
  // left out.
  const onBadge = people.filter((pass) => typeOf(world, pass)?.access.prints_photo);
  const missing = onBadge.filter(({ photo_url }) => !photo_url).length;
  const photos = { key: "photos", label_key: "stillNeeded.photos", params: { count: missing }, due_at: null };
  const files = askedOf(world, organisation).map(({ row, target }) => ({
    key: `file-${row.id}`,
    label_key: "stillNeeded.file",
    params: { title: row.title },
    done: !stillOwes(target),
    due_at: target.due_at,
  }));
  const count = countUnanswered(world, organisation);
  const items = { key: "items", label_key: "stillNeeded.items", params: { count }, done: false, due_at: null };
  // Photos are listed as soon as one badge needs them, and stay as done when none is missing.
  // Unanswered items have no done state: their entry goes away once the count is 0.
  return [...names, ...(onBadge.length ? [{ ...photos, done: !missing }] : []), ...files, ...(count ? [items] : [])];
}

/**
 * Gives undefined when there has never been a link. The collection below turns that into null,
 * because JSON would leave an undefined field out.
 */
function showLink(world: World, organisation: OrganisationRow) {
  const link = linkTo(world, organisation);
  const time = (at: Date | null) => at && toApiTime(at);
  return (
    link && { state: stateOfLink(world, link), expires_at: time(link.endsAt), last_opened_at: time(link.openedAt) }
  );
}

/** Its people's badges have its name. */
whenChanged<OrganisationRow>("organisation", (world, { before, after }, user) => {
  // Creating or removing an organisation has only one of the two sides, and neither can rename a
  // badge.
  if (!before || !after || before.name === after.name) return;
  for (const pass of groupsOf(world, after).flatMap(({ id }) => namedIn(world, id)))
    if (pass.organisation === before.name) amend(world, "pass", pass, { organisation: after.name }, user);
});

export function addOrganisationRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/organisations/:id";

  const { rowFor } = addCollection(api, {
    path: "organisations",
    kind: "organisation",
    section: "organisations",
    table: organisations,
    fields: organisationFields,
    readers: "event.edit",
    // Added to the organisation's own fields in what the collection answers, so a reader needs no
    // second request for them.
    also: (_, row) => ({
      allowances: allowancesOf(world, row),
      still_needed: stillNeededFrom(world, row),
      link: showLink(world, row) ?? null,
    }),
    // A name of spaces alone is refused too.
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });

  app.get(`${path}/history`, async (c) => c.json({ data: historyOf(world, (await rowFor(c)).id) }));

  app.post(`${path}/allowances`, async (c) => {
    const organisation = await rowFor(c);
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<Partial<typeof passGroupFields>>(c);
    oncePerRequestKey(
      c,
      world,
      () => {
        // The defaults stand in only for fields that are left out. A quota sent as null stays null
        // and means no limit.
        const { name = organisation.name, credential_id = null, quota = null, cutoff_at = null } = sent;
        const { eventId, id } = organisation;
        const values = { name, credential_id, quota, cutoff_at, organisation_id: Number(id), eventId };
        enter(world, "pass_group", passGroups, values, user);
        // The count in the history is the size of the allowance, or 1 if it has no limit.
        remember(world, id, "allowance_added", user, quota ?? 1);
      },
      sent,
    );
    // Read after the call above instead of taken from its result, so the answer has the current
    // allowances whether or not the callback ran this time.
    return c.json({ data: allowancesOf(world, organisation) }, 201);
  });

  app.delete(`${path}/allowances/:groupId`, async (c) => {
    const organisation = await rowFor(c);
    const user = userFor(c, "signedIn");
    // Looks among this organisation's groups only, so another organisation's group can't be
    // removed through this path.
    const group = groupsOf(world, organisation).find(({ id }) => id === c.req.param("groupId"));
    if (!group) throw new Refusal(404, "These passes don't exist any more");
    // Passes refer to their group by id, and removing one with names would leave them pointing at
    // nothing.
    if (namedIn(world, group.id).length) throw new Refusal(409, "Some have names", { code: "allowance_in_use" });
    passGroups(world).remove(group.id);
    // The row is removed from the table directly, so the change has to be announced here. Having
    // only "before" marks it as a removal.
    announce(world, "pass_group", { before: group }, user);
    remember(world, organisation.id, "allowance_removed", user);
    return c.body(null, 204);
  });

  const addressOf = ({ id }: { id: string }) => `/${id}`;

  app.post(`${path}/link`, async (c) => {
    const organisation = await rowFor(c);
    const user = userFor(c, "signedIn");
    // newLinkTo stops the link before it, so running it twice for one request would end the link
    // that the first answer gave out.
    const url = oncePerRequestKey(c, world, () => {
      const link = newLinkTo(world, organisation);
      remember(world, organisation.id, "link_made", user);
      return addressOf(link);
    });
    return c.json({ data: { url } }, 201);
  });

  app.post(`${path}/link/send`, async (c) => {
    const organisation = await rowFor(c);
    const user = userFor(c, "signedIn");
    const { contact_email: to, eventId } = organisation;
    if (!to) throw new Refusal(422, "The contact has no email address", { code: "no_email" });
    oncePerRequestKey(c, world, () => {
      // Sends the active link again if there is one, unlike the route above, which replaces it.
      const link = workingLinkTo(world, organisation);
      const event = world.events.find(eventId)!;
      // Groups without a limit add 0, so 7 remaining beside an unlimited group gives 7. At 0 the
      // sentence about passes is left out of the email.
      const left = sum(allowancesOf(world, organisation), ({ remaining }) => remaining ?? 0);
      const text = `Tell us who you are bringing to ${inFull(event)}.${left ? ` You have ${left} passes to name.` : ""}`;
      const subject = `Name your people for ${event.displayName}`;
      sendEventEmail(world, eventId, { to, subject, text, link: { label: "Open your page", path: addressOf(link) } });
      remember(world, organisation.id, "link_sent", user);
    });
    return c.json({ data: {} });
  });

  app.delete(`${path}/link`, async (c) => {
    const organisation = await rowFor(c);
    const link = linkTo(world, organisation);
    if (link) stopLink(world, link);
    remember(world, organisation.id, "link_revoked", userFor(c, "signedIn"));
    return c.body(null, 204);
  });
}
