// The page of somebody who works on shifts. Every write answers with the whole page.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventDays } from "../../artists/programme.ts";
import { inductions } from "../../artists/requests/inductions.ts";
import { MINUTE } from "../../clock.ts";
import { calendarOf } from "../../desks/calendar-feed.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { fromApiTime } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { linesAt } from "../hours/lines.ts";
import { inductionDoneAt, recordInduction } from "../inductions-done.ts";
import { availability, shiftOffers } from "../offers.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { personOf } from "../person.ts";
import { isHeld, placesOf } from "../shift-places.ts";
import { shifts, type ShiftRow } from "../shifts.ts";
import { acceptOffer, answerStillComing, clockOf, declineOffer, statusOfOffer } from "./staffing.ts";

interface SentDay {
  day: string;
  answer: string;
  from: string;
  to: string;
}

const personOfLink = ({ subjectId }: LinkRow): PersonRef => {
  const [kind, id] = subjectId.split(":");
  return { person_kind: kind as PersonRef["person_kind"], person_id: Number(id) };
};

const availabilityOf = (world: World, person: PersonRef, eventId: string) =>
  availability(world).all((row) => row.eventId === eventId && nameRef(row) === nameRef(person))[0];

const calendarPath = ({ id }: LinkRow) => `/api/links/${id}/calendar.ics`;

function showPage(world: World, link: LinkRow) {
  const { eventId } = link;
  const person = personOfLink(link);
  const { organiser, event } = headerOfLink(world, link);
  const event_name = event?.name ?? "";
  const now = clockOf(world, eventId);
  const timesOf = ({ starts_at, ends_at, department, role, zone }: ShiftRow) => ({
    event_name,
    starts_at,
    ends_at,
    department,
    role,
    zone,
  });
  const said = availabilityOf(world, person, eventId);
  const induction = inductions(world).all((row) => row.eventId === eventId)[0];
  const isInducted = !!inductionDoneAt(world, eventId, person);

  return {
    organiser,
    calendar_url: calendarPath(link),
    person: { first_name: personOf(world, person)?.name.split(" ")[0] ?? "" },
    offers: shiftOffers(world)
      .all((offer) => nameRef(offer) === nameRef(person))
      .flatMap((offer) => {
        const shift = shifts(world).find(offer.shift_id);
        const status = statusOfOffer(world, offer);
        const allowed_actions = status === "offered" ? ["accept", "decline"] : [];
        const { min_age = null } = shift ?? {};
        const answer = { id: Number(offer.id), status, allowed_actions, needs_age_confirmation: !!min_age, min_age };
        return shift ? [{ ...timesOf(shift), ...answer }] : [];
      }),
    places: placesOf(world, person)
      .filter(isHeld)
      .flatMap((place) => {
        const shift = shifts(world).find(place.shift_id);
        const { id, status, still_coming } = place;
        const isAsked = !!still_coming.asked_at && !still_coming.answer;
        const isToCome = /^(invited|confirmed)$/.test(status) && !!shift && shift.starts_at > now;
        const allowed_actions = isToCome ? [...(isAsked || status === "invited" ? ["yes"] : []), "no"] : [];
        return shift && !shift.cancelled
          ? [
              {
                ...timesOf(shift),
                assignment_id: Number(id),
                status,
                allowed_actions,
                still_coming,
                calendar_url: `${calendarPath(link)}?place=${id}`,
              },
            ]
          : [];
      })
      .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at)),
    hours: linesAt(world, eventId)
      .filter(({ place }) => nameRef(place) === nameRef(person))
      .map((line) => ({
        ...timesOf(line.shift),
        assignment_id: line.assignment_id,
        state: line.state,
        checked_in: !!line.checked_in_at,
        total_minutes: line.total_minutes,
        adjustment_minutes: line.adjustment_minutes,
      })),
    events: [
      {
        id: Number(eventId),
        name: event_name,
        availability: {
          days: eventDays(world)
            .all((day) => day.eventId === eventId && day.date >= now.slice(0, 10))
            .map(({ date }) => {
              const known = said?.days.find(({ day }) => day === date);
              const answer = known ? (known.can_work ? "available" : "unavailable") : "";
              return { day: date, answer, from: known?.from ?? "", to: known?.until ?? "" };
            })
            .toSorted((one, other) => one.day.localeCompare(other.day)),
          note: said?.note ?? "",
          version: said?.version ?? 0,
        },
        induction: induction && {
          title: "",
          briefing: induction.briefing,
          url: induction.url,
          done: isInducted,
          allowed_actions: isInducted ? [] : ["confirm_read"],
        },
      },
    ],
  };
}

export function addMyShiftsPage({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "my-shifts", eventId: "101", subjectId: "crew:7", person: "Crew" });
  const path = "/api/links/my-shifts/:token";
  app.get(path, (c) => c.json({ data: showPage(world, openLink(c, "my-shifts")) }));

  app.get(`${path}/calendar.ics`, (c) => {
    const link = openLink(c, "my-shifts");
    const { place: wanted } = c.req.query();
    const entries = placesOf(world, personOfLink(link))
      .filter((place) => isHeld(place) && (!wanted || place.id === wanted))
      .flatMap(({ id, shift_id }) => {
        const { starts_at, ends_at, department, role, cancelled } = shifts(world).find(shift_id)!;
        const duration_minutes = (fromApiTime(ends_at) - fromApiTime(starts_at)) / MINUTE;
        const title = [department, role].filter(Boolean).join(", ");
        return cancelled ? [] : [{ id: `shift-${id}`, title, starts_at, duration_minutes }];
      });
    const calendar = calendarOf(world.events.find(link.eventId)!, entries, world.now());
    return c.body(calendar, 200, { "Content-Type": "text/calendar; charset=utf-8" });
  });

  function post<Sent extends object>(deed: string, act: (link: LinkRow, id: string, sent: Sent) => unknown): void {
    app.post(`${path}/${deed}`, async (c: Context) => {
      const link = openLink(c, "my-shifts");
      const sent = await readAttributes<Sent>(c);
      oncePerRequestKey(c, world, () => void act(link, c.req.param("id")!, sent), sent);
      return c.json({ data: showPage(world, link) });
    });
  }
  function offerFor(link: LinkRow, id: string) {
    const offer = shiftOffers(world).find(id);
    if (!offer || nameRef(offer) !== link.subjectId) throw new Refusal(404, "This offer doesn't exist any more");
    return offer;
  }

  post<{ age_confirmed?: boolean }>("offers/:id/accept", (link, id, { age_confirmed }) =>
    acceptOffer(world, offerFor(link, id), { isAgeConfirmed: age_confirmed }),
  );
  post("offers/:id/decline", (link, id) => declineOffer(world, offerFor(link, id)));
  post<{ answer: "yes" | "no" }>("places/:id/answer", (link, id, { answer }) => {
    const place = placesOf(world, personOfLink(link)).find((each) => each.id === id && isHeld(each));
    if (!place || !/^(invited|confirmed)$/.test(place.status))
      throw new Refusal(409, "This place has changed", { code: "place_changed" });
    answerStillComing(world, place, answer);
  });
  post<{ days: SentDay[]; note: string; expected_version: number }>("events/:id/availability", (link, _, sent) => {
    const person = personOfLink(link);
    const known = availabilityOf(world, person, link.eventId);
    if ((known?.version ?? 0) !== sent.expected_version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
    const days = sent.days
      .filter(({ answer }) => answer)
      .map(({ day, answer, from, to }) => ({ day, can_work: answer === "available", from, until: to }));
    const values = { days, note: sent.note || null };
    if (known) Object.assign(known, values, { version: known.version + 1 });
    else enter(world, "availability", availability, { eventId: link.eventId, ...person, ...values });
  });
  post("events/:id/induction", (link) => {
    const person = personOfLink(link);
    if (!inductionDoneAt(world, link.eventId, person))
      recordInduction(world, link.eventId, person, personOf(world, person)?.name ?? "");
  });
}
