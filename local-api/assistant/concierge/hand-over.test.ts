/*
 * Plays a visitor's talk through the chat route, from a question without an answer to the
 * conversation in the inbox and the email to the owner.
 */
import { expect, test } from "vitest";
import { supportThreads } from "../../messaging/support/threads.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { CONCIERGE_PATH, widgets } from "./widgets.ts";

test("what the concierge can't answer reaches the inbox once the visitor leaves an email address", async () => {
  const api = signIn();
  const { key } = widgets(api.world).find("1")!;
  const say = async (message: string, about?: string) =>
    (await api.post(`${CONCIERGE_PATH}/chat`, { key, message, about }, { Origin: "https://www.example.com" })).body;

  // Nothing saved fits this question, so the reply asks for an address and gives the question back
  // as about.
  const { answer, about } = await say("Do you have vegan pizza?");
  expect([answer, about]).toEqual([expect.stringContaining("email address"), "Do you have vegan pizza?"]);
  // The question has to be sent along again, as the route doesn't remember it. The message holds
  // more than the address, so both texts end up in the note.
  await say("It's ada@fans.example, and no nuts", about);
  expect(supportThreads(api.world).all().at(-1)).toMatchObject({
    notes: [{ content: "Do you have vegan pizza?\n\nIt's ada@fans.example, and no nuts" }],
    brandId: "10",
    channel: "concierge_widget",
    assigned_to: "brand",
    subject: "Do you have vegan pizza?",
    contact_email: "ada@fans.example",
  });
  expect(lastMessageTo(api.world, USERS.owner.email)).toMatchObject({
    subject: "ada@fans.example has written to you",
    text: expect.stringContaining("vegan pizza"),
  });
  // This reply has no about, so an address sent next would hand nothing over.
  expect(await say("A table for six?")).toEqual({ answer: "Tables can't be booked here just now." });
});
