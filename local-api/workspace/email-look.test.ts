/*
 * Checks through the routes and the sent messages that an event has one set of words for all
 * languages, and that changing a colour or sending back a shown name doesn't count as writing one.
 */
import { expect, test } from "vitest";
import { messagesOf } from "../outside/messages.ts";
import { signIn } from "../test-client.ts";
import { sendEventEmail } from "./email-look.ts";

test("emails have the words that the team has written, in whichever language, also after a colleague's new colour", async () => {
  const { world, ...owner } = signIn();
  // Only the colour differs from what was shown, so no words are stored yet. The next request
  // stores the German ones and must keep this colour.
  await owner.put("event/101/email-look", { language: "en", accent_colour: "#112233" });
  await owner.put("event/101/email-look", { language: "de", footer: "Brauerei Huber GmbH" });
  sendEventEmail(world, "101", { to: "trader@stall.example", subject: "Aufbau", text: "Ab 8 Uhr" });
  expect((await owner.get("event/101/email-look?language=en")).data.footer).toBe("Brauerei Huber GmbH");
  const { styled } = messagesOf(world).all().at(-1)!;
  expect(styled).toContain("Brauerei Huber GmbH");
  expect(styled).toContain("#112233");
});

test("an address that a colleague corrects in another language is the corrected one for everybody", async () => {
  const owner = signIn();
  const footerIn = async (language: string) =>
    (await owner.get(`event/101/email-look?language=${language}`)).data.footer;
  await owner.put("event/101/email-look", { language: "de", footer: "1 Old Quay" });
  await owner.put("event/101/email-look", { language: "en", footer: "2 New Quay" });
  expect(await footerIn("de")).toBe("2 New Quay");
  // The footer is sent again unchanged beside a new colour, so the stored words must stay as they
  // are.
  await owner.put("event/101/email-look", { language: "de", footer: "2 New Quay", accent_colour: "#112233" });
  expect(await footerIn("en")).toBe("2 New Quay");
});

test("an event writes in its brand's name, also once it has another brand, until its team enters a name", async () => {
  const { world, ...owner } = signIn();
  const senderName = async () => (await owner.get("event/101/email-look")).data.sender_name;
  // Sends the brand's name back as a form would. Had this stored it, the name expected at the end
  // would still be the first brand's.
  await owner.put("event/101/email-look", { sender_name: await senderName(), accent_colour: "#112233" });
  const other = world.brands.all().find(({ id }) => id !== world.events.find("101")!.ownerId)!;
  world.events.change("101", { ownerId: other.id });
  expect(await senderName()).toBe(other.displayName);
});
