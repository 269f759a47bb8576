/*
 * Shows a brand the people who have worked its events, as one person each although they have a
 * separate row at every event. `peopleOf` builds that list anew from the shift places, and the
 * routes for the list, a person, their profile and their link all start from it. A person is found
 * by the ref of any of their rows. Only the profile is written here, under a version check; the
 * link routes send or stop the person's own shifts page.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { hasEnded } from "../../events/event-day.ts";
import { sendMessage } from "../../outside/messages.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { nameRef } from "../../people/person-ref.ts";
import { workerOf } from "../../people/person.ts";
import { profileOf, type ProfileRow } from "../../people/profiles.ts";
import { recordOfPerson } from "../../people/rota/candidates.ts";
import { shiftsPageOf, type PlaceRow } from "../../people/rota/staffing.ts";
import { isHeld, shiftPlaces } from "../../people/shift-places.ts";
import { links, stopLink } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { isCancelled } from "../../tickets/inventory.ts";

export function addPeopleAcrossEvents({ app, world }: Api): void {
  const startOf = ({ eventId }: PlaceRow) => world.events.find(eventId)?.startDate ?? "";
  // A place still held, at an event that exists, isn't cancelled and hasn't ended.
  const isToCome = (place: PlaceRow) => {
    const event = world.events.find(place.eventId);
    return isHeld(place) && !!event && !isCancelled(event) && !hasEnded(world, event);
  };

  /** Everybody who has worked, or should have. They have another row at each event, but one address. */
  function peopleOf(brandId: string) {
    // The address in lower case joins the rows of different events. Somebody without one is known
    // by their ref alone, so their rows at two events count as two people.
    const keyOf = (place: PlaceRow) => workerOf(world, place)?.email?.toLowerCase() ?? nameRef(place);
    const places = shiftPlaces(world).all(
      ({ eventId, person_kind }) =>
        /^(crew|volunteer)$/.test(person_kind) && world.events.find(eventId)?.ownerId === brandId,
    );
    return [...groupBy(places, keyOf)]
      .map(([key, own]) => {
        // Only finished places count as worked, missed ones included. Newest first matters:
        // `latest` and `events[0]` below are simply the first of the list.
        const worked = own
          .filter(({ status }) => status === "no_show" || status === "checked_out")
          .toSorted((one, other) => startOf(other).localeCompare(startOf(one)));
        const events = [...new Set(worked.map(({ eventId }) => eventId))].map((id) => world.events.find(id)!);
        // `own` keeps the places still to come as well, since the link route looks for the next
        // shift among them. Whoever has nothing but those is dropped by the filter below, which is
        // also why `latest` is there for the rest.
        return { key, own, worked, events };
      })
      .filter(({ worked }) => worked.length)
      .map(({ key, own, worked: [latest], events }) => ({
        ref: nameRef(latest!),
        latest: latest!,
        own,
        refs: new Set(own.map(nameRef)),
        person: workerOf(world, latest!)!,
        profile: profileOf(world, brandId, key),
        events,
        kinds: [...new Set(own.map(({ person_kind }) => person_kind))],
        record: recordOfPerson(world, own),
      }))
      .toSorted((one, other) => one.person.name.localeCompare(other.person.name));
  }
  type BrandPerson = ReturnType<typeof peopleOf>[number];

  const showProfile = ({ skills, minimum_age, version }: ProfileRow) => ({ skills, minimum_age, version });
  const show = ({ ref, person, profile, events, kinds, record }: BrandPerson) => ({
    ref,
    name: person.name,
    events: events.length,
    latest_event: { name: events[0]?.displayName ?? "" },
    kinds,
    record,
    skills: profile.skills,
  });

  function personFor(c: Context): BrandPerson {
    // Searching all refs keeps an older address of the page working after `latest` has moved on to
    // a newer event.
    const found = peopleOf(brandFor(c, "brand.manage").id).find(({ refs }) => refs.has(c.req.param("ref") ?? ""));
    if (!found) throw new Refusal(404, "This person has not worked your events.");
    return found;
  }

  const path = "/api/brand/:brandId/people";
  app.get(path, (c) => {
    const people = searchIn(peopleOf(brandFor(c, "brand.manage").id), c.req.query(), ({ person }) => [person.name]);
    const { rows, page, hasMore } = pageOf(people, c.req.query(), 20);
    return c.json({ data: rows.map(show), meta: { page, has_more: hasMore } });
  });

  app.get(`${path}/:ref`, (c) => {
    const found = personFor(c);
    const { email, phone, role } = found.person;
    const worked = found.events.map(({ id, displayName, startDate }) => ({
      id: Number(id),
      name: displayName,
      starts_on: startDate?.slice(0, 10),
    }));
    return c.json({
      data: { ...show(found), email, phone, role, worked, profile: showProfile(found.profile) },
    });
  });

  app.patch(`${path}/:ref/profile`, async (c) => {
    const { profile } = personFor(c);
    const sent = await readAttributes<{ skills?: string[]; minimum_age?: number; expected_version?: number }>(c);
    const write = () => {
      // Checked inside `write`, so a repeated request with the same key doesn't clash with the
      // version its first run has raised. A request without `expected_version` is refused as well.
      if (sent.expected_version !== profile.version)
        throw new Refusal(409, "Somebody else has changed this", {
          data: showProfile(profile),
          beside: { error: "version_conflict" },
        });
      // What wasn't sent keeps its value. Skills are trimmed, emptied of blanks and made unique: "
      // Bar", "Bar" and "" leave just "Bar".
      const { skills = profile.skills, minimum_age = profile.minimum_age } = sent;
      const tidy = [...new Set(skills.map((skill) => skill.trim()).filter(Boolean))];
      // Changes the stored profile in place; the raised version makes the next writer with the old
      // one fail.
      Object.assign(profile, { skills: tidy, minimum_age, version: profile.version + 1 });
      return showProfile(profile);
    };
    return c.json({ data: oncePerRequestKey(c, world, write, sent) });
  });

  app.post(`${path}/:ref/link`, (c) => {
    const { own, latest, person } = personFor(c);
    const { email } = person;
    if (!email) throw new Refusal(422, "There is no email address for them.", { code: "no_email" });
    oncePerRequestKey(c, world, () => {
      // The soonest event to come, by its start. If there is none, the link opens the last one
      // worked.
      const [next] = own.filter(isToCome).toSorted((one, other) => startOf(one).localeCompare(startOf(other)));
      const place = next ?? latest;
      const path = shiftsPageOf(world, place.eventId, place);
      sendMessage(world, { to: email, subject: "Your shifts", link: { label: "Open your page", path } });
    });
    return c.json({ data: {} });
  });

  app.delete(`${path}/:ref/link`, (c) => {
    const { refs } = personFor(c);
    // A link may have been made for the person's row at any event, so all their refs are looked
    // through. Other kinds of link stay open.
    for (const link of links(world).all(({ kind, subjectId }) => kind === "my-shifts" && refs.has(subjectId)))
      stopLink(world, link);
    return c.json({ data: {} });
  });
}
