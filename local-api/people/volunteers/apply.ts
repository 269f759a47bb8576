/*
 * Serves the public volunteer form: a GET says whether it is open and what it asks, and a POST
 * takes an application. Both go through formWith, so openness is worked out anew on each request.
 * What was sent is checked first and then written by apply, which runs through onceFor. The
 * volunteer row holds the person's details, while a record found by that row's id holds days,
 * roles, answers and consent.
 */
import { TZDate } from "@date-fns/tz";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { datesOf } from "../../artists/programme.ts";
import { hasEnded } from "../../events/event-day.ts";
import { headerOfEvent } from "../../portals/links.ts";
import { onceFor } from "../../request-keys.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { fromApiTime, toIso } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { recordFoodNeeds } from "../food-needs.ts";
import { initialAndAddress } from "../person.ts";
import { volunteerFields, volunteers } from "../volunteers.ts";
import { refOf } from "./programme.ts";
import { applicationOf, findApplication, invitations, note, programmeWithForm } from "./records.ts";

/**
 * The type promises each field, but nothing enforces that when the body is read, so the handler
 * still gives defaults for what may be absent.
 */
interface SentApplication {
  full_name: string;
  email: string;
  phone: string;
  experience: string;
  emergency_contact_name: string;
  emergency_contact_phone: string;
  dietary: string;
  tshirt_size: string;
  how_heard: string;
  guardian_name: string;
  guardian_phone: string;
  website: string;
  age_confirmed: boolean;
  consent: boolean;
  under_18: boolean;
  guardian_consent: boolean;
  availability_days: string[];
  preferred_roles: string[];
  answers: Record<string, string | string[]>;
  invitation: string;
}

/** Who was invited back finds what they said last time, but for their emergency contact. */
function earlierAnswers(world: World, invitation: string | undefined, eventId: string) {
  const invited = invitations(world).find(invitation);
  // An invitation counts only for the event it was made for; with another event's, or none, the
  // form opens without earlier answers.
  const row = invited?.eventId === eventId ? volunteers(world).find(invited.volunteerId) : undefined;
  if (!row) return null;
  const { full_name, email, phone, tshirt_size, dietary_restrictions, role } = row;
  const { experience = "", roles = [] } = findApplication(world, row.id) ?? {};
  // With no roles on the application, the row's own role stands in: "Steward" gives ["Steward"],
  // and null gives an empty list.
  const preferred_roles = roles.length ? roles : [role].filter(Boolean);
  return { full_name, email, phone, tshirt_size, dietary: dietary_restrictions, experience, preferred_roles };
}

/** The public form in which people apply. */
export function addVolunteerForm({ app, world }: Api): void {
  const path = "/api/links/volunteer-application/:formKey";

  // A draft gets the same 404 as an unknown key, so the answer doesn't tell that a draft exists.
  function formWith(formKey: string) {
    const programme = programmeWithForm(world, formKey);
    if (!programme || programme.state === "draft") throw new Refusal(404, "No form has this address");
    const at = world.events.find(programme.eventId)!;
    // The closing time itself is already closed: with closes_at at 18:00, a request at 18:00 sharp
    // finds the form shut. Without closes_at, only the state, a cancelled event or the event's end
    // closes it.
    const isOpen =
      programme.state === "open" &&
      !(programme.closes_at && fromApiTime(programme.closes_at) <= +world.now()) &&
      !isCancelled(at) &&
      !hasEnded(world, at);
    const { organiser, event } = headerOfEvent(world, programme.eventId);
    return { programme, isOpen, header: { organiser, event: event && { name: event.name, country: event.country } } };
  }

  app.get(path, (c) => {
    const { programme, isOpen, header } = formWith(c.req.param("formKey"));
    // A closed form is a normal answer here, with the header to show, whereas sending to one is
    // refused with a 409.
    if (!isOpen) return c.json({ data: { state: "closed", closed: header } });
    const { closes_at, roles, questions, eventId } = programme;
    const earlier = earlierAnswers(world, c.req.query("invitation"), eventId);
    // Its day is the one at the event.
    const closesAt =
      closes_at && new TZDate(fromApiTime(closes_at), world.events.find(eventId)!.timezone).toISOString();
    const form = { ...header, closes_at: closesAt, roles, questions, days: datesOf(world, eventId), earlier };
    return c.json({ data: { state: "open", form } });
  });

  app.post(path, async (c) => {
    const { programme, isOpen } = formWith(c.req.param("formKey"));
    const { eventId, questions } = programme;
    if (!isOpen) throw new Refusal(409, "Applications are closed", { code: "form_closed" });
    const sent = await readAttributes<SentApplication>(c);
    // People don't see this field.
    if (sent.website) return c.json({ data: {} }, 201);
    const { under_18, guardian_name, guardian_phone, guardian_consent, answers = {}, email = "" } = sent;
    // A missing answer, "" and an empty list of choices all have no length, so each counts as
    // unanswered.
    const isMissing = questions.some(({ key, required }) => required && !answers[key]?.length);
    refuseFields({
      full_name: !sent.full_name?.trim() && "Required",
      email: !/^\S+@\S+\.\S+$/.test(email) && "Enter an email address",
      consent: !sent.consent && "Required",
      guardian_name: under_18 && !guardian_name && "Required",
      guardian_consent: under_18 && !guardian_consent && "Required",
      answers: isMissing && "Answer all questions that need an answer",
    });
    // All writing is inside this function, so that onceFor decides whether it runs; the field
    // checks above come before it and are made on each request.
    const apply = () => {
      // One address may serve several people, so the name's initial counts too: "Ada Fox" and "Bo
      // Fox" at one address are two applicants, but "A. Fox" there is Ada again.
      const applicant = initialAndAddress({ name: sent.full_name, email });
      // Rows of any status count, so somebody who was declined or withdrew can't apply to the same
      // event a second time.
      const known = volunteers(world).all((row) => row.eventId === eventId);
      if (known.some(({ full_name, email }) => initialAndAddress({ name: full_name, email }) === applicant))
        throw new Refusal(409, "You have applied already", { code: "already_applied" });
      const now = toIso(world.now());
      const row = enter(world, "volunteer", volunteers, {
        ...volunteerFields,
        eventId,
        email,
        full_name: sent.full_name.trim(),
        role: sent.preferred_roles?.[0] ?? null,
        phone: sent.phone || null,
        tshirt_size: sent.tshirt_size || null,
        dietary_restrictions: sent.dietary || null,
        emergency_contact_name: sent.emergency_contact_name || null,
        emergency_contact_phone: sent.emergency_contact_phone || null,
      });
      // Needs the id of the row just entered. A guardian is kept only for under-18s, whatever was
      // sent, and an invitation that isn't found leaves from_invite false without refusing the
      // application.
      Object.assign(applicationOf(world, row.id), {
        days: sent.availability_days ?? [],
        roles: sent.preferred_roles ?? [],
        experience: sent.experience ?? "",
        how_heard: sent.how_heard ?? "",
        answers,
        age_confirmed: !!sent.age_confirmed,
        consent_at: now,
        guardian: under_18 ? { name: guardian_name, phone: guardian_phone, consent_at: now } : null,
        from_invite: !!invitations(world).find(sent.invitation),
      });
      if (sent.dietary?.trim())
        recordFoodNeeds(world, eventId, refOf(row), { note: sent.dietary }, { from_application: true });
      note(world, row.id, "applied", undefined, "volunteer");
    };
    // The path keeps equal keys on two forms apart. Without the header a random key makes each
    // request a new one, and a repeat then meets the 409 for known applicants.
    onceFor(world, `${c.req.path} ${c.req.header("Idempotency-Key") ?? crypto.randomUUID()}`, apply, sent);
    return c.json({ data: {} }, 201);
  });
}
