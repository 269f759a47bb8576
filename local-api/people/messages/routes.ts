/*
 * Serves the messages of an event over HTTP: the list, the choices for a new one, a preview, a
 * suggested text, sending, one person's history, and a single message with its cancelling. Reading
 * needs the right "event.workspace", while whatever prepares, sends or cancels needs "event.edit".
 * A sender previews first and gets a mark of the audience, then sends that mark back, so that a
 * changed audience is noticed before anything goes out. Setting up the routes also starts the
 * timers of messages that are already scheduled.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { hasEnded } from "../../events/event-day.ts";
import { fromApiTime } from "../../times.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { EventRow } from "../../world.ts";
import { audienceOptions, homeCountryOf } from "./audience.ts";
import { draftMessage } from "./draft.ts";
import { messages, previewOf, schedule, send, showMessage, type Draft } from "./messages.ts";

/**
 * What a client posts to send. The mark serves only the comparison in carryOut and isn't stored
 * with the message.
 */
interface Sent extends Draft {
  audience_label: string | null;
  /** The people as the sender has last seen them. */
  audience_mark: string;
}

export function addMessageRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/messages";
  const ofEvent = (event: EventRow) => messages(world).all(({ eventId }) => eventId === event.id);
  // The time compared with lies 90 days back, so messages can still be written for 90 days after
  // the event has ended.
  const isOver = (event: EventRow) => hasEnded(world, event, +world.now() - 90 * DAY);

  // A stored row has no timer of its own; send sets one only for messages it creates. Without this
  // loop the rows that are there from the start would stay "scheduled" for good.
  for (const row of messages(world).all(({ status }) => status === "scheduled")) schedule(world, row);

  addTile("messages", (_, id) => ({ count: messages(world).all(({ eventId }) => eventId === id).length }));

  app.get(path, (c) => {
    const event = eventFor(c, "event.workspace");
    const { rows, hasMore } = pageOf(ofEvent(event).toReversed(), c.req.query(), 20);
    const shown = rows.map((row) => showMessage(world, row));
    return c.json({ data: { messages: shown, timezone: event.timezone, has_more: hasMore } });
  });

  app.get(`${path}/options`, (c) => {
    const event = eventFor(c, "event.edit");
    // Both channels open and close together, and the reason is the same code that sending answers
    // with.
    const reason = isOver(event) ? "messaging_closed" : null;
    const channel = { available: !reason, reason };
    return c.json({
      data: {
        ...audienceOptions(world, event.id),
        channels: { email: channel, sms: channel },
        reply_to: userFor(c, "signedIn").email,
        sms_countries: [homeCountryOf(event)],
        sms_max_length: 1000,
      },
    });
  });

  app.post(`${path}/preview`, async (c) => {
    const event = eventFor(c, "event.edit");
    return c.json({ data: previewOf(world, event.id, await readAttributes<Draft>(c)).shown });
  });

  app.post(`${path}/draft`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { prompt = "" } = await readAttributes<{ prompt?: string }>(c);
    // A prompt of nothing but spaces counts as missing, since draftMessage needs a first letter to
    // make a capital of.
    if (!prompt.trim()) throw new Refusal(422, "Say what the message is about", { code: "prompt_required" });
    return c.json({ data: draftMessage(event, prompt) });
  });

  app.post(path, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<Sent>(c);
    // All checks sit inside the function that oncePerRequestKey is given, so they run only when it
    // does. The first that fails throws, before send has stored anything.
    function carryOut() {
      if (isOver(event)) throw new Refusal(422, "Messages are closed", { code: "messaging_closed" });
      if (sent.scheduled_for && fromApiTime(sent.scheduled_for) < +world.now())
        throw new Refusal(422, "Choose a time in the future", { code: "scheduled_in_past" });
      const { shown } = previewOf(world, event.id, sent);
      // The answer carries the new preview, so the sender can look at the changed people and
      // confirm with the new mark. A request without a mark skips this comparison.
      if (sent.audience_mark && shown.audience_mark !== sent.audience_mark)
        throw new Refusal(409, "The people have changed", { code: "audience_changed", data: shown });
      if (!shown.count) throw new Refusal(422, "Nobody gets this", { code: "nobody" });
      if (shown.over_limit) throw new Refusal(422, "Too many people", { code: "over_limit" });
      // Takes the mark out, as send spreads the rest of the draft into the stored row.
      const { audience_mark: _, ...draft } = sent;
      const sender = { name: nameOf(user), email: user.email };
      return showMessage(world, send(world, { ...draft, eventId: event.id, sender }));
    }
    return c.json({ data: oncePerRequestKey(c, world, carryOut, sent) }, 201);
  });

  // The pattern lets a key contain slashes, which a plain parameter would stop at.
  app.get(`${path}/people/:key{.+}`, (c) => {
    const event = eventFor(c, "event.workspace");
    const key = c.req.param("key");
    // Looks at stored recipients only, so messages that are still scheduled, or were cancelled
    // before going out, don't appear here.
    const own = ofEvent(event).flatMap((row) => {
      const recipient = row.recipients.find((each) => each.key === key);
      return recipient ? [{ row, recipient }] : [];
    });
    const sent = own.toReversed().map(({ row, recipient: { email_status, sms_status } }) => {
      const { id, subject, preview, channels } = showMessage(world, row);
      return { message_id: id, subject, at: row.sent_at, preview, channels, email_status, sms_status };
    });
    // own stays oldest first, because toReversed makes a copy. Its last entry therefore has the
    // name from the person's latest message.
    return c.json({ data: { name: own.at(-1)?.recipient.name ?? "", messages: sent } });
  });

  // Searches within the event only, so the id of another event's message gives a 404 as well.
  const named = (event: EventRow, id: string | undefined) => {
    const row = ofEvent(event).find((message) => message.id === id);
    if (!row) throw new Refusal(404, "This message doesn't exist any more");
    return row;
  };

  // Comes after the routes for options and people, because this pattern would match "options" as
  // an id too.
  app.get(`${path}/:id`, (c) => {
    const event = eventFor(c, "event.workspace");
    const row = named(event, c.req.param("id"));
    const { body, sms_text, sender, recipients } = row;
    const isEditor = may(world, userFor(c, "signedIn"), "event.edit", event.id);
    const more = { body, sms_text, sent_by: sender.name, timezone: event.timezone, recipients };
    return c.json({
      data: { ...showMessage(world, row), ...more, can_cancel: isEditor && row.status === "scheduled" },
    });
  });

  app.post(`${path}/:id/cancel`, (c) => {
    const row = named(eventFor(c, "event.edit"), c.req.param("id"));
    if (row.status === "sent") throw new Refusal(409, "This message has gone out", { code: "already_sent" });
    // The timer keeps running, and schedule finds the new status when it fires and does nothing.
    row.status = "cancelled";
    return c.json({ data: showMessage(world, row) });
  });
}
