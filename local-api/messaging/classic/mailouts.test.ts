/*
 * Sends e-mails through the classic routes as a signed-in user and checks the answers and the
 * messages that arrive. The first test moves the world's clock past a scheduled time; the table
 * after it sends one unacceptable request per row and compares the status.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { clockAt } from "../../events/event-rules.ts";
import { messagesOf } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn, type Client } from "../../test-client.ts";

/**
 * The given attributes are spread last, so a case can replace the valid subject and body.
 */
const send = (api: Client, attributes: object, id = "101") =>
  api.post("messaging/send_email", {
    data: {
      attributes: { subject: "Doors", body: "<p>At seven</p>", ...attributes },
      relationships: { event: { data: { id } } },
    },
  });

test("of two scheduled e-mails, the one that isn't deleted goes out and can't be deleted any more", async () => {
  const api = signIn();
  const { world } = api;
  // The route reads a schedule on the event's own clock, so the moment one day ahead is converted
  // to that form first.
  const scheduleDate = clockAt(world.events.find("101")!, new Date(+world.now() + DAY));
  const to = { toSpecificEmailHolders: true, specificEmailAddresses: ["ada@example.com"], scheduleDate };
  const [kept, dropped] = [await send(api, to), await send(api, { ...to, subject: "Wrong" })];
  const path = "events/101/relationships/scheduled_messages";
  expect((await api.delete(`${path}/${dropped.data.id}`)).status).toBe(204);
  const got = () => messagesOf(world).all((message) => message.to === "ada@example.com");
  expect(got()).toEqual([]);

  // Two days carry the clock past the one-day schedule: the kept e-mail has gone out, and deleting
  // it now conflicts.
  world.clock.advance(2 * DAY);
  expect(got()).toMatchObject([{ subject: "Doors" }]);
  expect((await api.delete(`${path}/${kept.data.id}`)).status).toBe(409);
  const { mailouts } = (await api.get("events/101/relationships/mailouts")).data;
  // The route returns the recipients as a JSON string within the JSON answer, hence the second
  // parse.
  expect(JSON.parse(mailouts.at(-1).recipients)).toMatchObject([{ email: "ada@example.com" }]);
});

// The promoter's row has acceptable attributes and fails on rights, which is why its status is 403
// and not 422.
test.each([
  ["no audience", {}, "101", USERS.owner, 422],
  ["two audiences", { toAll: true, toAbandonedCarts: true }, "101", USERS.owner, 422],
  ["no ticket types", { toSelected: [] }, "101", USERS.owner, 422],
  ["a time that has passed", { toAll: true, scheduleDate: "2020-01-01 10:00:00" }, "101", USERS.owner, 422],
  ["an event that is long over", { toAll: true }, "108", USERS.owner, 422],
  ["a promoter as its sender", { toAll: true }, "101", USERS.promoter, 403],
])("an e-mail with %s is refused", async (_, attributes, eventId, user, status) =>
  expect((await send(signIn(user), attributes, eventId)).status).toBe(status),
);
