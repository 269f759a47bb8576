/*
 * Takes applications from being sent in, through acceptance, to later corrections, and checks what
 * acceptance leaves behind: a programme item, a booking, an advance or an offer. Each test signs
 * in for a client and world of its own, writes through the app's routes or through amend, and then
 * reads the world's tables. Several tests look a row up once and read it again after a later
 * write, so they rely on the tables handing out the stored row itself, changed in place.
 */
import { expect, test } from "vitest";
import { artists } from "../../artists/artists.ts";
import { programmingItems } from "../../artists/programme.ts";
import { SECOND } from "../../clock.ts";
import { FORM_DEFAULTS, forms } from "../../events/forms/records.ts";
import { STARTERS } from "../../events/forms/starters.ts";
import { switchFeaturesOn } from "../../outside/settings.ts";
import { signIn } from "../../test-client.ts";
import { venueOffers } from "../../venue-operations/offers.ts";
import { amend } from "../../workspace/collection.ts";
import { APPLICATION, applications } from "../applications.ts";

test("what an act sends through a form of the event becomes an application, which Orin reads", async () => {
  const { app, world, get } = signIn();
  switchFeaturesOn(world);
  const { title, fields, routing } = STARTERS.find(({ key }) => key === "act")!;
  const form = { ...FORM_DEFAULTS, eventId: "101", version: 1, slug: "play", title, routing };
  forms(world).create({ ...form, fields: [{ attributes: { fields } }] });
  const answers = {
    act_name: "Low Tide",
    contact_name: "Ada King",
    email: "ada@example.com",
    pitch: "A harp, slowly.",
  };
  // The form takes both links as one text. It is split at white space, so they come back as two
  // entries in this order, which the check on speaker_links relies on.
  const links = "https://lowtide.example https://other.example";
  await app.request("/_outside/shop/form/play", {
    method: "POST",
    body: new URLSearchParams({ ...answers, genre: "Folk", links }),
  });
  // The reading is written 3 seconds later on the world's clock, so it would still be pending
  // without this step. The pitch has words in it, so the reading ends as ready and not as failed.
  world.clock.advance(10 * SECOND);
  const added = applications(world).all().at(-1)!;
  expect(added).toMatchObject({ kind: "act", title: "Low Tide", speaker_name: "Ada King", status: "submitted" });
  // Genre is the only sent answer without a field of its own in the application. The questions
  // that were left empty, such as the fee, must leave no entry.
  expect(added.answers).toEqual([{ question: "Genre", answer: "Folk" }]);
  expect(Object.values(added.speaker_links)).toEqual(links.split(" "));
  expect(added.orin?.status).toBe("ready");
  expect((await get("event/101/application-review")).data.forms).toMatchObject([{ title, answers: 1 }]);
});

test("a talk that the team enters itself is accepted once, its speaker is one for all their talks, and its session says when its room has changed", async () => {
  const { world, get, post, patch } = signIn();
  const talk = { kind: "talk", title: "Quiet rooms", speaker_name: "Ada King" };
  const path = `event/101/applications/${(await post("event/101/applications", talk)).data.id}/accept`;
  const place = { starts_at: "2027-01-20 14:00", venue_id: 2 };
  // The same acceptance is sent twice on purpose. The repeat has to answer 200 as well, and must
  // not add a second speaker, which the count of artists below would show.
  expect([(await post(path, place)).status, (await post(path, place)).status]).toEqual([200, 200]);
  const { data: second } = await post("event/101/applications", { ...talk, title: "Loud rooms" });
  // Without a starting time, the acceptance still goes through for the speaker and names the
  // session as what is missing.
  expect((await post(`event/101/applications/${second.id}/accept`, {})).data.application.missing).toEqual(["session"]);
  expect(artists(world).all(({ display_name }) => display_name === "Ada King")).toHaveLength(1);

  const [item] = programmingItems(world).all(({ title }) => title === "Quiet rooms");
  const session = { title: "Quiet rooms", room: "Quay Room", programming_item_id: Number(item!.id) };
  const { id } = (await post("event/101/sessions", session)).data;
  const isMoved = async () => (await get(`event/101/sessions/${id}`)).data.agenda_time_moved;
  expect(await isMoved()).toBe(false);
  // Only the place changes here, not the time, and agenda_time_moved has to turn true all the
  // same.
  await patch(`event/101/programming-items/${item!.id}`, { venue_id: null, venue_label: "Attic" });
  expect(await isMoved()).toBe(true);
  // The speaker and the public, who read the programme, learn of the session's own room.
  await patch(`event/101/sessions/${id}`, { room: "Main Hall" });
  // The item was looked up before both patches, yet it must show the room that was just written to
  // the session: Main Hall as venue 1, with the label Attic gone.
  expect(item).toMatchObject({ venue_id: 1, venue_label: null });
  expect(await isMoved()).toBe(false);
});

test("a talk whose speaker was removed gets them back when accepting it is finished", async () => {
  const { world, post, delete: remove } = signIn();
  const talk = { kind: "talk", title: "Quiet rooms", speaker_name: "Ada King" };
  const path = `event/101/applications/${(await post("event/101/applications", talk)).data.id}/accept`;
  const first = (await post(path, { starts_at: "2027-01-20 14:00" })).data.application.made;
  await remove(`event/101/talent-bookings/${first.talent_booking_id}`);
  // The empty body is enough this time, because the programme item already exists and keeps its
  // time. Only the booking is made anew, so the item's participants must point to the new
  // booking's id.
  const { made } = (await post(path, {})).data.application;
  expect(made).toMatchObject({ programming_item_id: first.programming_item_id });
  expect(made.advance_id).toBe(first.advance_id);
  expect(programmingItems(world).find(made.programming_item_id)?.participants).toEqual([
    { talent_booking_id: made.talent_booking_id },
  ]);
});

test("what a speaker corrects in their application is corrected in its session and booking, too, unless the team has reworded it", async () => {
  const { world, post, patch } = signIn();
  const talk = { kind: "talk", title: "Quiet rooms", speaker_name: "Ada King", speaker_email: "ada@old.example" };
  const { id } = (await post("event/101/applications", talk)).data;
  const { data } = await post(`event/101/applications/${id}/accept`, { starts_at: "2027-01-20 14:00" });
  const { programming_item_id, talent_booking_id } = data.application.made;
  const application = applications(world).find(id)!;
  // Amends the row without a route or a user, so carrying the correction over has to follow from
  // the write itself.
  const correct = (values: Partial<typeof application>) => amend(world, APPLICATION, application, values);
  correct({ title: "Quieter rooms", speaker_email: "ada@new.example" });
  const session = programmingItems(world).find(programming_item_id)!;
  const booking = artists(world).find(talent_booking_id)!;
  expect([session.title, booking.primary_contact_email]).toEqual(["Quieter rooms", "ada@new.example"]);
  // Whoever is written over her in the booking is then reached as themselves.
  expect(booking.primary_contact_name).toBeNull();
  // From here the session says "Rooms" while the application says "Quieter rooms". That difference
  // marks the title as the team's own, and the next correction has to leave it alone.
  await patch(`event/101/programming-items/${session.id}`, { title: "Rooms" });
  correct({ title: "The quietest rooms" });
  expect(session.title).toBe("Rooms");
});

test("an act's offer goes to the address that was corrected since it was accepted", async () => {
  const { world, post } = signIn();
  const act = { kind: "act", title: "Low Tide", speaker_name: "Ada King", speaker_email: "ada@old.example" };
  const { id } = (await post("event/101/applications", act)).data;
  // Accepting an act makes an offer, with its fee in cents: 30_000 is 300 in whole units. The
  // offer exists before the address is corrected, so the correction has to reach a row already
  // made.
  const { data } = await post(`event/101/applications/${id}/accept`, { fee_cents: 30_000 });
  amend(world, APPLICATION, applications(world).find(id)!, { speaker_email: "ada@new.example" });
  expect(venueOffers(world).find(data.application.made.offer_id)?.agent_email).toBe("ada@new.example");
});
