/*
 * Checks that the people written to read real values where a letter has merge fields. Each sending
 * test signs in to a world, triggers a message through the API and reads the last one that reached
 * Ada's address. Covered are three ways of getting a letter, the time shown for chosen time slots,
 * and what stands in for a venue.
 */
import { expect, test } from "vitest";
import { forms, submissions } from "../events/forms/records.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { signIn, type Client } from "../test-client.ts";
import { giftCards } from "../tickets/passes/gift-cards.ts";
import { emailTemplates } from "./email-templates.ts";
import { mergeValuesOf } from "./letters.ts";

const ADA = { firstName: "Ada", lastName: "King", email: "ada@x.example" };
/**
 * {Bring a coat} has capitals and spaces, so it isn't a merge field and must come through
 * untouched.
 */
const LETTER = {
  subject: "See you soon: {event_name}",
  body: '<p>{first_name}, come to {venue_name}. {Bring a coat}</p><a href="{event_url}">Tickets</a>',
};

test.each<[string, (api: Client) => Promise<unknown>]>([
  [
    "accepted",
    ({ world, patch }) => {
      // Ties the form to template 1010, which the test fills with LETTER before it calls `send`.
      forms(world).change("1", { approvedEmailTemplateId: "1010" });
      // Reuses the last submission, set back to "new" and given Ada's address, so that accepting
      // it is a real change of status.
      const { id } = submissions(world).all().at(-1)!;
      submissions(world).change(id, { status: "new", answers: { full_name: "Ada King", email: ADA.email } });
      return patch(`event/101/form/1/submissions/${id}`, { status: "accepted" });
    },
  ],
  [
    "invited",
    ({ post }) => {
      const recipients = [{ first_name: "Ada", last_name: "King", email: ADA.email, maxQuantity: 1, maxUses: 1 }];
      const relationships = { event: { data: { id: "101" } } };
      return post("invitations", { data: { ...LETTER, recipients, relationships } });
    },
  ],
  [
    "given a certificate",
    ({ world, post }) => {
      // Needs a card with fixed amounts, because the request issues the first of them.
      const card = giftCards(world).all(({ eventId, amount }) => eventId === "101" && !!amount)[0]!;
      const attributes = { giftCardId: card.id, amount: card.amount![0], emailTemplateId: "1010", recipients: [ADA] };
      return post("event/101/gift-card/issue", { data: { attributes } });
    },
  ],
])("whoever is %s reads the event's details in place of the template's fields", async (_, send) => {
  const api = signIn();
  emailTemplates(api.world).change("1010", LETTER);
  await send(api);
  const { subject, html, link } = lastMessageTo(api.world, ADA.email)!;
  expect(subject).toBe("See you soon: Winter Lights: Opening Night");
  // `[^{}]+` accepts any venue and address but no leftover braces, so an unfilled field fails the
  // test.
  expect(html).toMatch(/^<p>Ada, come to [^{}]+\. \{Bring a coat\}<\/p><a href="http[^{}]+">/);
  // When the message carries a link, its path must also end an address in the HTML. Without one,
  // only the closing of a tag is looked for.
  expect(html).toContain(`${link?.path ?? ""}">`);
});

// Slot 302 alone gives its own time, 302 with 303 gives the earlier of the two, and no slots at
// all gives 10:00.
test.each([
  [["302"], "11:00"],
  [["302", "303"], "10:00"],
  [[], "10:00"],
])("whoever is invited to the time slots %j reads %s", async (ticketTypeIds, time) => {
  const { world, post } = signIn();
  const recipients = [{ first_name: "Ada", last_name: "King", email: ADA.email, maxQuantity: 1, maxUses: 1 }];
  const relationships = { event: { data: { id: "104" } } };
  await post("invitations", {
    data: { subject: "{event_time}", body: "Come", recipients, ticketTypeIds, relationships },
  });
  expect(lastMessageTo(world, ADA.email)).toMatchObject({ subject: time });
});

test("ticket holders of an online event are told its address in place of a venue", async () => {
  const { world } = signIn();
  expect(mergeValuesOf(world, "10", "109")).toMatchObject({ venue_name: expect.stringMatching(/^http/) });
  // Event 101 isn't online, so taking its venue away leaves only the fallback wording.
  world.events.change("101", { venue: null });
  expect(mergeValuesOf(world, "10", "101")).toMatchObject({ venue_name: "a place to be announced" });
});
