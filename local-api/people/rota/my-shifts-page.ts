// The page of somebody who works on shifts. Every write answers with the whole page.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { datesOf } from "../../artists/programme.ts";
import { fileIn, keepFile } from "../../artists/document-files.ts";
import { staffDocumentFields, staffDocuments, staffRequirements } from "../../artists/requests/staff-documents.ts";
import { MINUTE } from "../../clock.ts";
import { calendarOf } from "../../desks/calendar-feed.ts";
import { sendMessage } from "../../outside/messages.ts";
import { headerOfLink, makeDemoLinks, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { managersOf } from "../../teams.ts";
import { fromApiTime } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { linesAt } from "../hours/lines.ts";
import { teamsLedBy } from "../hours/team-lead.ts";
import { foodNeedsOf, recordFoodNeeds, type SaidNeeds } from "../food-needs.ts";
import { confirmInduction, ownInductionOf, takeInductionTest } from "../inductions-done.ts";
import { availability, shiftOffers } from "../offers.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { personOf, workerNameOf } from "../person.ts";
import { isHeld, placesOf } from "../shift-places.ts";
import { isOff, shifts, shownToWorkers } from "../shifts.ts";
import { daysApplied } from "../volunteers/records.ts";
import { needsAt } from "./documents.ts";
import { openShiftsLink, personOfLink } from "./shifts-link.ts";
import { acceptOffer, answerStillComing, clockOf, declineOffer, statusOfOffer } from "./staffing.ts";

/**
 * A day as the page sends it. An empty `answer` means nothing was said, "available" means they can
 * work, and other words mean they can't. `to` is kept as `until`.
 */
interface SentDay {
  day: string;
  answer: string;
  from: string;
  to: string;
}

/**
 * Gives undefined for whoever has said nothing yet. The availability route changes the row found
 * here instead of entering a second one, which keeps this first match the right one.
 */
const availabilityOf = (world: World, person: PersonRef, eventId: string) =>
  availability(world).all((row) => row.eventId === eventId && nameRef(row) === nameRef(person))[0];

/**
 * Has to agree with the calendar route in addMyShiftsPage, which also reads the `?place=` that
 * showPage puts behind it.
 */
const calendarPath = ({ token }: LinkRow) => `/api/links/my-shifts/${token}/calendar.ics`;

/**
 * States that aren't listed here reach the page under their own name.
 */
const STATUSES: Record<string, string> = { valid: "accepted", not_checked: "received" };

/** What their shifts need of them, and what else they have given. */
function documentsOf(world: World, person: PersonRef) {
  // Needs come from held places. Once somebody is off a shift, a document that it alone asked for
  // shows among the others instead.
  const needs = needsAt(world, placesOf(world, person).filter(isHeld));
  // A need that nothing was given for puts undefined in the set, which matches no row below.
  const shown = new Set(needs.map(({ document }) => document?.id));
  const needed = needs.map(({ requirement_id, title, state, document }) => ({
    requirement_id,
    title,
    status: STATUSES[state] ?? state,
    filename: document?.filename ?? "",
    expires_on: document?.expires_on ?? null,
    rejected_reason: document?.rejected_reason ?? null,
  }));
  // The ids in `shown` are numbers, hence the conversion. These rows keep their stored status and
  // don't go through STATUSES.
  const others = staffDocuments(world)
    .all(({ id, person_ref }) => person_ref === nameRef(person) && !shown.has(Number(id)))
    .map(({ title, status, filename, expires_on, rejected_reason }) => ({
      requirement_id: null,
      title,
      status,
      filename,
      expires_on,
      rejected_reason,
    }));
  return [...needed, ...others];
}

/**
 * Reads everything afresh, so a route that has just written can call it and answer with the new
 * state. `person` comes from the link, and offers, places, hours and documents are narrowed to
 * that person.
 */
function showPage(world: World, link: LinkRow) {
  const { eventId } = link;
  const person = personOfLink(link);
  const { organiser, event } = headerOfLink(world, link);
  const event_name = event?.name ?? "";
  // Times are text with the date first, so they compare in order as they are, and the first ten
  // characters are the day.
  const now = clockOf(world, eventId);
  const said = availabilityOf(world, person, eventId);
  // Until they save an answer, the days they applied for stand in as days they can work, without
  // hours. The version sent stays 0 in that case, which is what the first save has to name.
  const saidDays =
    said?.days ?? daysApplied(world, person).map((day) => ({ day, can_work: true, from: "", until: "" }));
  const food = foodNeedsOf(world, person);
  // Called-off shifts drop out here, and so do places whose shift isn't found, which is why the
  // lookup for the list of places needs no check. Accepted offers are held against this list too.
  const places = placesOf(world, person).filter((place) => {
    const shift = shifts(world).find(place.shift_id);
    return isHeld(place) && !!shift && !isOff(world, shift);
  });

  return {
    organiser,
    calendar_url: calendarPath(link),
    person: { first_name: workerNameOf(world, { ...person, eventId }).split(" ")[0] },
    offers: shiftOffers(world)
      .all((offer) => nameRef(offer) === nameRef(person))
      .flatMap((offer) => {
        const shift = shifts(world).find(offer.shift_id);
        const status = statusOfOffer(world, offer);
        const allowed_actions = status === "offered" ? ["accept", "decline"] : [];
        // Once it is called off, or somebody else's, they haven't taken it any more.
        if (status === "accepted" && !places.some(({ shift_id }) => shift_id === offer.shift_id)) return [];
        // The shift may not be found, and then the offer is left out two lines on. A minimum age
        // of 18 asks for confirmation; null or 0 doesn't.
        const { min_age = null } = shift ?? {};
        const answer = { id: Number(offer.id), status, allowed_actions, needs_age_confirmation: !!min_age, min_age };
        return shift ? [{ event_name, ...shownToWorkers(world, shift), ...answer }] : [];
      }),
    places: places
      .map((place) => {
        const shift = shifts(world).find(place.shift_id)!;
        const { id, status, still_coming } = place;
        // Once they have answered, the question no longer counts as open, even though `asked_at`
        // stays set.
        const isAsked = !!still_coming.asked_at && !still_coming.answer;
        const isToCome = /^(invited|confirmed)$/.test(status) && shift.starts_at > now;
        // For a shift still to come, a confirmed person who wasn't asked gets "no" alone, while
        // one who was asked, or is only invited, gets "yes" and "no". After the start, or once
        // checked in, the list is empty.
        const allowed_actions = isToCome ? [...(isAsked || status === "invited" ? ["yes"] : []), "no"] : [];
        return {
          event_name,
          ...shownToWorkers(world, shift),
          assignment_id: Number(id),
          status,
          allowed_actions,
          still_coming,
          calendar_url: isToCome ? `${calendarPath(link)}?place=${id}` : "",
        };
      })
      .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at)),
    hours: linesAt(world, eventId)
      .filter(({ place }) => nameRef(place) === nameRef(person))
      .map((line) => ({
        event_name,
        ...shownToWorkers(world, line.shift),
        assignment_id: line.assignment_id,
        state: line.state,
        checked_in: !!line.checked_in_at,
        total_minutes: line.total_minutes,
        adjustment_minutes: line.adjustment_minutes,
      })),
    documents: documentsOf(world, person),
    events: [
      {
        id: Number(eventId),
        name: event_name,
        availability: {
          days: datesOf(world, eventId)
            .filter((date) => date >= now.slice(0, 10))
            .map((date) => {
              // Days without an answer are sent as well, with empty texts, so that the page can
              // offer them.
              const known = saidDays.find(({ day }) => day === date);
              const answer = known ? (known.can_work ? "available" : "unavailable") : "";
              return { day: date, answer, from: known?.from ?? "", to: known?.until ?? "" };
            }),
          note: said?.note ?? "",
          version: said?.version ?? 0,
        },
        induction: ownInductionOf(world, eventId, person),
        dietary: {
          note: food?.note ?? null,
          answered: !!food?.answered,
          from_application: !!food?.from_application,
          version: food?.version ?? 0,
        },
        is_lead: teamsLedBy(world, eventId, person).length > 0,
      },
    ],
  };
}

/**
 * Registers what can be done with a my-shifts link. The token is the key to all of it: the routes
 * here open the link first and take the person and event from it, not from what was sent. For that
 * reason the `:id` of an event in a path is passed over.
 */
export function addMyShiftsPage({ app, world }: Api): void {
  const demo = { kind: "my-shifts", eventId: "101" } as const;
  makeDemoLinks(world, { ...demo, subjectId: "volunteer:2", person: "Kwame Boateng" });
  makeDemoLinks(world, { ...demo, subjectId: "crew:1", person: "Aidan Byrne" }, "-lead");
  const path = "/api/links/my-shifts/:token";
  app.get(path, (c) => c.json({ data: showPage(world, openShiftsLink(c)) }));

  app.get(`${path}/calendar.ics`, (c) => {
    const link = openShiftsLink(c);
    const { place: wanted } = c.req.query();
    // Without `place` the calendar holds the whole of what they have; with it, one entry. A place
    // of somebody else isn't in this list, so naming its id gives an empty calendar.
    const entries = placesOf(world, personOfLink(link))
      .filter((place) => isHeld(place) && (!wanted || place.id === wanted))
      .flatMap(({ id, shift_id }) => {
        const shift = shifts(world).find(shift_id)!;
        const { starts_at, ends_at, department, role, zone } = shownToWorkers(world, shift);
        // Both times carry their date, so 22:00 to 04:00 on the next day comes to 360 minutes.
        const duration_minutes = (fromApiTime(ends_at) - fromApiTime(starts_at)) / MINUTE;
        const title = [department, role, zone].filter(Boolean).join(", ");
        // The id rests on the place, so it stays the same when the shift's times or department
        // change. A called-off shift gives no entry.
        return isOff(world, shift) ? [] : [{ id: `shift-${id}`, title, starts_at, duration_minutes }];
      });
    const calendar = calendarOf(world.events.find(link.eventId)!, entries, world.now());
    return c.body(calendar, 200, { "Content-Type": "text/calendar; charset=utf-8" });
  });

  /** Whatever `act` gives comes with the page. */
  function post<Sent extends object>(
    deed: string,
    act: (link: LinkRow, id: string, sent: Sent) => object | void,
  ): void {
    app.post(`${path}/${deed}`, async (c: Context) => {
      const link = openShiftsLink(c);
      const sent = await readAttributes<Sent>(c);
      // The deed goes through the request key, but the page is read after it and outside it, so
      // the answer shows how things stand now. What a deed returns is laid over the page's own
      // fields; one that returns nothing adds nothing.
      const result = oncePerRequestKey(c, world, () => act(link, c.req.param("id")!, sent), sent);
      return c.json({ data: { ...showPage(world, link), ...result } });
    });
  }
  // An offer to somebody else gets the same refusal as one that isn't there, so trying out ids
  // tells nobody anything.
  function offerFor(link: LinkRow, id: string) {
    const offer = shiftOffers(world).find(id);
    if (!offer || nameRef(offer) !== nameRef(personOfLink(link)))
      throw new Refusal(404, "This offer doesn't exist any more");
    return offer;
  }

  post<{ age_confirmed?: boolean }>("offers/:id/accept", (link, id, { age_confirmed }) =>
    acceptOffer(world, offerFor(link, id), { isAgeConfirmed: age_confirmed }),
  );
  post("offers/:id/decline", (link, id) => declineOffer(world, offerFor(link, id)));
  post<{ answer: "yes" | "no" }>("places/:id/answer", (link, id, { answer }) => {
    // The search runs through their own places, so an id from another person's rota isn't found.
    // Whoever is checked in or marked as a no-show is refused as well: the page they answered from
    // is out of date.
    const place = placesOf(world, personOfLink(link)).find((each) => each.id === id && isHeld(each));
    if (!place || !/^(invited|confirmed)$/.test(place.status))
      throw new Refusal(409, "This place has changed", { code: "place_changed" });
    answerStillComing(world, place, answer);
    // The answer is stored by now. A "yes" needs nobody's attention, so just a "no" goes on to the
    // managers.
    if (answer === "yes") return;
    const { department, role, starts_at } = shifts(world).find(place.shift_id)!;
    const subject = `${link.person} can't make their shift`;
    // Sixteen characters keep the day, hour and minute and leave out the seconds. An empty
    // department or role leaves no stray comma.
    const text = `${[department, role].filter(Boolean).join(", ")}: ${starts_at.slice(0, 16)}`;
    for (const { email: to } of managersOf(world, place.eventId)) sendMessage(world, { to, subject, text });
  });
  post<{ days: SentDay[]; note: string; expected_version: number }>("events/:id/availability", (link, _, sent) => {
    const person = personOfLink(link);
    const known = availabilityOf(world, person, link.eventId);
    // 0 stands for "nothing saved yet", as on the page. If the page was opened at version 2 and
    // the row is at 3 by now, the save is refused and the newer answer stays.
    if ((known?.version ?? 0) !== sent.expected_version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
    // The new list replaces the old one whole, so a day whose answer was cleared is forgotten. Of
    // three days sent with "available", "" and "unavailable", two are kept.
    const days = sent.days
      .filter(({ answer }) => answer)
      .map(({ day, answer, from, to }) => ({ day, can_work: answer === "available", from, until: to }));
    const values = { days, note: sent.note || null };
    // The version has to go up with the values, or a second page that is still open would
    // overwrite them unnoticed.
    if (known) Object.assign(known, values, { version: known.version + 1 });
    else enter(world, "availability", availability, { eventId: link.eventId, ...person, ...values });
  });
  const nameOfLink = (link: LinkRow) => personOf(world, personOfLink(link))?.name ?? "";
  post("events/:id/induction", (link) => confirmInduction(world, link.eventId, personOfLink(link), nameOfLink(link)));
  // The result is wrapped in an object because `post` spreads it: it arrives as `test_result`
  // beside the page.
  post<{ answers: number[] }>("events/:id/induction-test", (link, _, { answers }) => ({
    test_result: takeInductionTest(world, link.eventId, personOfLink(link), nameOfLink(link), answers),
  }));
  post<SaidNeeds & { expected_version: number }>("events/:id/food-needs", (link, _, sent) => {
    const person = personOfLink(link);
    // The same agreement as for availability: 0 until there is a record, and a stale version is
    // refused before anything is written.
    if ((foodNeedsOf(world, person)?.version ?? 0) !== sent.expected_version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
    recordFoodNeeds(world, link.eventId, person, sent);
  });

  // Stands apart from `post` because a file comes in a form, not as attributes. It still answers
  // with the whole page.
  app.post(`${path}/documents`, async (c) => {
    const link = openShiftsLink(c);
    const file = await fileIn(c);
    const { requirement_id, title, expires_on } = (await c.req.parseBody()) as Record<string, string>;
    // Without a known requirement the document is kept as one they gave of their own accord, under
    // the title they typed. With one, the requirement's title wins.
    const requirement = staffRequirements(world).find(requirement_id ?? "");
    const values = {
      ...staffDocumentFields,
      eventId: link.eventId,
      person_ref: nameRef(personOfLink(link)),
      requirement_id: requirement ? Number(requirement.id) : null,
      title: requirement?.title ?? title ?? "",
      filename: file.name,
      expires_on: expires_on || null,
    };
    // The file is kept inside the deed, so it is stored together with its row and not before the
    // request key is looked at. `values` goes in without the url, which doesn't exist until then.
    const add = () => void enter(world, "staff_document", staffDocuments, { ...values, url: keepFile(world, file) });
    oncePerRequestKey(c, world, add, values);
    return c.json({ data: showPage(world, link) });
  });
}
