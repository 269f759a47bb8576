/*
 * Keeps an event's messages and carries each from a draft to its people. previewOf works out who
 * is reached now, and both the counts shown to a sender and the actual delivery come from it. send
 * stores a row and either delivers it at once or leaves it to schedule, whose timer checks the row
 * again when it fires. deliver fixes the list of recipients on the row and then changes their
 * statuses through timers on the world's clock. showMessage and deliveryOf turn a row into what
 * the API answers.
 */
import { createHash } from "node:crypto";
import { movesWithEvent } from "../../artists/programme.ts";
import { DAY, SECOND } from "../../clock.ts";
import { seededHour } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { sendMessage, SILENT_HOST } from "../../outside/messages.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import { USERS } from "../../seed.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { homeCountryOf, numberOf, reachOf, recipientsOf, type Audience } from "./audience.ts";

/**
 * Compared with the people who are reached, not with the whole audience. Exactly 2000 still
 * passes; 2001 sets over_limit.
 */
const MOST_RECIPIENTS = 2000;
/**
 * Limits only the names listed in a preview. The counts and the mark still cover everybody.
 */
const MOST_LISTED = 200;

export interface Draft {
  audience: Audience;
  channels: string[];
  subject: string | null;
  body: string | null;
  sms_text: string | null;
  sms_countries: string[];
  scheduled_for: string | null;
}

interface MessageRow extends Draft {
  id: string;
  eventId: string;
  /** "scheduled", "sent" or "cancelled". */
  status: string;
  audience_label: string | null;
  sender: { name: string; email: string };
  created_at: string;
  sent_at: string | null;
  recipients: { key: string; name: string; email_status: string; sms_status: string }[];
}

/** One that has gone to the crew, and one that waits for the day before the event. */
export const messages = table<MessageRow>((world) => {
  // Counted from the start of the world, so the sent example is a day old whenever the world
  // starts.
  const yesterday = toApiTime(world.startedAt.getTime() - DAY);
  const shared = {
    eventId: "101",
    channels: ["email"],
    sms_text: null,
    sms_countries: [],
    sender: { name: nameOf(USERS.owner), email: USERS.owner.email },
    created_at: yesterday,
  };
  return [
    {
      ...shared,
      id: "1",
      status: "sent",
      subject: "Load-in starts at 8:00",
      body: "Hello {first_name},\n\nLoad-in starts at 8:00 on both build days. Park behind the hall.",
      audience: { groups: [{ source: "crew" }] },
      audience_label: "All crew",
      scheduled_for: null,
      sent_at: yesterday,
      recipients: recipientsOf(world, "101", { groups: [{ source: "crew" }] }).map(({ key, name }, place) => {
        // The statuses repeat every four people: the first is opened, the second sent, the third
        // opened, the fourth failed, and the fifth opened again.
        return { key, name, email_status: ["opened", "sent", "opened", "failed"][place % 4]!, sms_status: "none" };
      }),
    },
    {
      ...shared,
      id: "2",
      status: "scheduled",
      subject: "Doors open at 18:00",
      body: "Hello {first_name},\n\nThank you for helping tomorrow. Come to the stage door 30 minutes before your shift.",
      audience: { groups: [{ source: "volunteers", statuses: ["confirmed"] }] },
      audience_label: "Volunteers",
      scheduled_for: toApiTime(seededHour(world, "101", 10, -1)),
      sent_at: null,
      recipients: [],
    },
  ];
});

/** The people on a day's shifts are those of the day that the shifts have moved to. */
movesWithEvent(
  "message",
  messages,
  ({ audience }, moved) => {
    // Groups without a day are passed on as they are. The order stays the same, which lets the
    // next line compare each group with the old one at the same place.
    const groups = audience.groups?.map((group) => (group.day ? { ...group, day: moved(group.day) } : group));
    const isMoved = groups?.some(({ day }, place) => day !== audience.groups![place]!.day);
    // The label has the old day in words.
    return isMoved ? { audience: { ...audience, groups }, audience_label: null } : {};
  },
  (_, { status }) => status !== "scheduled",
);

/** The people as they are now, and a mark that changes with them. */
export function previewOf(world: World, eventId: string, { audience, channels, sms_countries = [] }: Draft) {
  // The event's own country comes first and needs no mention in the draft. sms_countries only adds
  // to it, and a request that leaves it out adds nothing.
  const countries = [homeCountryOf(world.events.find(eventId)!), ...sms_countries];
  const all = recipientsOf(world, eventId, audience).map((person) => {
    return { ...person, reach: reachOf(world, person, channels, countries) };
  });
  // People who are excluded stay in "all", so they are still listed and part of total, but they
  // count neither as reached nor in the email, SMS and no-contact numbers.
  const kept = all.filter(({ key }) => !audience.exclude?.includes(key));
  const reached = kept.filter(({ reach }) => reach.email || reach.sms);
  const count = (test: (person: (typeof all)[number]) => unknown) => kept.filter(test).length;
  const names = ["first_name", "shift_time", "shift_day", "department", "role", "performer", "stage", "answer"];
  // Sorted, so that the same people in another order give the same mark. It changes when somebody
  // joins or leaves, or when a channel starts or stops reaching them; a new name alone doesn't
  // change it.
  const mark = reached.map(({ key, reach }) => `${key} ${reach.email} ${reach.sms}`).toSorted();
  return {
    reached,
    shown: {
      count: reached.length,
      email_count: count(({ reach }) => reach.email),
      sms_count: count(({ reach }) => reach.sms),
      over_limit: reached.length > MOST_RECIPIENTS,
      max_recipients: MOST_RECIPIENTS,
      no_contact_count: count(({ reach }) => !reach.email && !reach.sms && !reach.sms_blocked && !reach.sms_opted_out),
      sms_blocked_count: count(({ reach }) => reach.sms_blocked),
      sms_opted_out_count: count(({ reach }) => reach.sms_opted_out),
      people: all.slice(0, MOST_LISTED).map(({ key, name, reach }) => ({ key, name, ...reach })),
      people_truncated: all.length > MOST_LISTED,
      total: all.length,
      merge_coverage: Object.fromEntries(
        names.map((name) => [name, reached.filter(({ merge }) => merge[name]).length]),
      ),
      audience_mark: createHash("sha256").update(mark.join("\n")).digest("hex").slice(0, 16),
    },
  };
}

/**
 * A placeholder without a value becomes nothing, so "Hello {first_name}," turns into "Hello ," for
 * somebody without a first name. A text that is null becomes an empty one.
 */
const filled = (text: string | null, merge: Record<string, string | null | undefined>) =>
  (text ?? "").replaceAll(/\{(\w+)\}/g, (_, name: string) => merge[name] ?? "");

/** A scheduled message goes to whoever belongs to its groups by then. */
function deliver(world: World, row: MessageRow): void {
  // Worked out again at this moment instead of taken from an earlier preview. The same array is
  // used in the timer below, so texts and addresses match the recipients that are stored now.
  const people = previewOf(world, row.eventId, row).reached;
  // Set before the timers run, so a message counts as sent, and can't be cancelled, while its
  // letters are still queued.
  row.status = "sent";
  row.sent_at = toApiTime(world.now());
  row.recipients = people.map(({ key, name, reach }) => ({
    key,
    name,
    email_status: reach.email ? "queued" : "none",
    sms_status: reach.sms ? "queued" : "none",
  }));
  const home = homeCountryOf(world.events.find(row.eventId)!);
  const gone = new Set<string>();
  /** An agent of two acts reads the same words once. */
  function isNew(...letter: string[]): boolean {
    // The address is part of the key, so the same words still go to different people. Adding the
    // key while testing it makes the second of two equal letters fail the test.
    const words = letter.join("\n");
    return !gone.has(words) && !!gone.add(words);
  }
  world.clock.after(2 * SECOND, () => {
    for (const [place, { email, phone, merge, reach }] of people.entries()) {
      // row.recipients was mapped from people in the same order, so the place finds the right one.
      // Reordering or filtering either list before the timer fires would give statuses to the
      // wrong people.
      const recipient = row.recipients[place]!;
      if (reach.email) {
        const isLost = email!.endsWith(SILENT_HOST);
        recipient.email_status = isLost ? "failed" : "sent";
        const letter = { subject: filled(row.subject, merge), text: filled(row.body, merge) };
        // A repeated letter is left out, but its recipient has already been marked as sent. The
        // address is compared in lower case, and the texts after filling, so two acts with
        // different shift times still give two letters.
        if (!isLost && isNew(email!.toLowerCase(), letter.subject, letter.text))
          sendEventEmail(world, row.eventId, { to: email!, replyTo: row.sender.email, ...letter });
      }
      if (reach.sms) {
        recipient.sms_status = "sent";
        const subject = filled(row.sms_text, merge);
        if (isNew(numberOf(phone!, home), subject)) sendMessage(world, { to: phone!, subject });
      }
    }
  });
  // Every other one is read soon.
  world.clock.after(90 * SECOND, () => {
    // Places 0, 2, 4 and so on. Only an email that is "sent" becomes "opened", so failed ones and
    // people reached by SMS alone keep their status.
    for (const recipient of row.recipients.filter((_, place) => place % 2 === 0))
      if (recipient.email_status === "sent") recipient.email_status = "opened";
  });
}

export function send(world: World, draft: Omit<MessageRow, "id" | "status" | "created_at" | "sent_at" | "recipients">) {
  const fresh = { created_at: toApiTime(world.now()), sent_at: null, recipients: [] };
  // Starts as "scheduled" even without a time. In that case deliver makes it "sent" before this
  // method returns, so the caller gets the row in its final status.
  const row = messages(world).create({ ...draft, ...fresh, status: "scheduled" });
  if (row.scheduled_for) schedule(world, row);
  else deliver(world, row);
  return row;
}

/**
 * Cancelling doesn't remove the timer, so the status is read when it fires. The event is looked up
 * again as well, because deliver relies on its being there.
 */
export const schedule = (world: World, row: MessageRow): void =>
  world.clock.at(
    new Date(fromApiTime(row.scheduled_for ?? "")),
    () => void (row.status === "scheduled" && world.events.find(row.eventId) && deliver(world, row)),
  );

/** How a message reached its people, all channels together. */
function deliveryOf({ recipients }: MessageRow) {
  // Each recipient counts once, whatever the number of channels. With opened, sent, opened and
  // failed emails and no SMS, reached is 3, opened 2, waiting 0 and problems 1. A failed email
  // beside a sent SMS is reached, not a problem.
  const count = (test: (statuses: string[]) => boolean) =>
    recipients.filter(({ email_status, sms_status }) => test([email_status, sms_status])).length;
  const reached = count((states) => states.some((state) => /sent|opened/.test(state)));
  const waiting = count((states) => !states.some((state) => /sent|opened/.test(state)) && states.includes("queued"));
  return {
    reached,
    opened: count((states) => states.includes("opened")),
    problems: recipients.length - reached - waiting,
    waiting,
  };
}

export function showMessage(world: World, row: MessageRow) {
  // Until a message is sent its row has no recipients, so the number of people is worked out
  // afresh each time and may change between two readings. Once sent, it is the length of the
  // stored list.
  const { id, subject, body, sms_text, channels, status, audience_label, scheduled_for, sent_at, created_at } = row;
  return {
    id: Number(id),
    subject,
    preview: (body || sms_text || "").slice(0, 140),
    channels,
    status,
    recipient_count: status === "sent" ? row.recipients.length : previewOf(world, row.eventId, row).shown.count,
    audience_label,
    scheduled_for,
    sent_at,
    created_at,
    delivery: deliveryOf(row),
  };
}
