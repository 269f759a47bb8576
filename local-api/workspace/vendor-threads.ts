// The vendors from whom an event may buy: the assistant drafts the emails, people send them, and vendors answer.
import { html } from "hono/html";
import { Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, HOUR } from "../clock.ts";
import { inFull } from "../events/event-day.ts";
import { nameOf } from "../names.ts";
import { addOutsidePage, readForm } from "../outside/frame.ts";
import { may } from "../rights.ts";
import { mainCurrencyOf, toMinor } from "../sales/figures.ts";
import { toIso } from "../times.ts";
import type { UserRow } from "../world.ts";
import { addCollection, amend, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";
import { letterOf, sendEventEmail } from "./email-look.ts";
import { addTile } from "./tiles.ts";

/**
 * Goes to addCollection for the team's changes and to amend for the vendor's answers, so that both
 * are filed under one kind.
 */
const KIND = "vendor_thread";

/**
 * What a client may send when a thread is made. onCreate copies by these keys, so a field added
 * here is stored too, while status, quote and messages start from threadFields whatever the
 * request holds.
 */
const fields = {
  vendor_name: "",
  vendor_category: "other",
  request_summary: "",
  vendor_email: noText,
  website_url: noText,
};

/**
 * Amounts are in minor units: 118_000 with GBP is £1,180. A quote is replaced whole when the
 * vendor names another price.
 */
interface Quote {
  currency: string;
  amount_cents: number;
  summary: string;
  received_at: string;
  /** What is owed for it since its show was settled. */
  settled_cents?: number;
}

/**
 * A thread's state as it starts. Status goes from drafting to awaiting_vendor once a letter is
 * sent, to replied or quote_received by the vendor's answer, and ends as confirmed, declined or
 * lost.
 */
const threadFields = {
  ...fields,
  status: "drafting",
  last_message_at: "",
  quote: null as Quote | null,
  messages: [] as { id: number; from_name: string; sent_at: string; body: string }[],
};
type Thread = WorkspaceRow & typeof threadFields;

export const vendorThreads = workspaceTable(threadFields, ({ startedAt }) => {
  // Counted back from the world's start, so the seeded talks stay recent whatever the day: at(20)
  // is twenty hours before it, and six days are given as 144 hours.
  const at = (hours: number) => toIso(+startedAt - hours * HOUR);
  const asked = "Two stewards at each of three doors, 17:00 to 23:30.";
  return [
    {
      id: "1",
      eventId: "101",
      vendor_name: "Harbour Stewards",
      vendor_category: "security",
      request_summary: asked,
      vendor_email: "bookings@harbour-stewards.example",
      status: "quote_received",
      last_message_at: at(20),
      quote: { currency: "GBP", amount_cents: 118_000, summary: "Six stewards, one supervisor", received_at: at(20) },
      messages: [
        {
          id: 1,
          from_name: "Mara Lindqvist",
          sent_at: at(50),
          body: `Hello,\n\nWe need: ${asked}\n\nCould you quote?`,
        },
        { id: 2, from_name: "Harbour Stewards", sent_at: at(20), body: "Six stewards and a supervisor: £1,180." },
      ],
    },
    {
      id: "2",
      eventId: "101",
      vendor_name: "Fenwick Power",
      vendor_category: "power",
      request_summary: "A silent 60 kVA generator with a spare.",
      vendor_email: "hire@fenwick-power.example",
      status: "awaiting_vendor",
      last_message_at: at(30),
      messages: [{ id: 1, from_name: "Mara Lindqvist", sent_at: at(30), body: "Do you have a silent 60 kVA set?" }],
    },
    {
      id: "3",
      eventId: "101",
      vendor_name: "Lantern Lighting",
      vendor_category: "lighting",
      request_summary: "Festoons for the courtyard.",
      vendor_email: "hello@lantern-lighting.example",
      status: "confirmed",
      last_message_at: at((6 * DAY) / HOUR),
    },
  ];
});

/**
 * An address without its scheme can't be parsed and gives null, as does a missing one; a path
 * after the host is dropped.
 */
const hostOf = (address: string | null) => (address && URL.canParse(address) ? new URL(address).hostname : null);
const isOff = ({ status }: Thread) => status === "declined" || status === "lost";
/**
 * Confirmed counts as ended for the team's actions, but not as off: a confirmed vendor may still
 * write, or drop out, on the outside page.
 */
const hasEnded = (thread: Thread) => isOff(thread) || thread.status === "confirmed";

export function addVendorThreadRoutes(api: Api): void {
  const { app, world } = api;

  // Returns the changed fields and leaves the thread as it is. Ids follow from the length, which
  // holds while messages are only appended: after two comes 3. The same moment dates the message
  // and the thread.
  const withMessage = ({ messages }: Thread, from_name: string, body: string) => {
    const sent_at = toIso(world.now());
    return { last_message_at: sent_at, messages: [...messages, { id: messages.length + 1, from_name, sent_at, body }] };
  };

  /** The vendor answers on a page of their own, to which each email has a link. */
  function write(thread: Thread, user: UserRow, { subject, body }: { subject: string; body: string }, to: string) {
    const link = { label: "Answer as the vendor", path: `/_outside/vendor?thread=${thread.id}` };
    sendEventEmail(world, thread.eventId, { to, from: nameOf(user), subject, text: body, link });
    return withMessage(thread, nameOf(user), body);
  }

  /** Written anew each time, since the event may have moved. */
  function draftOf({ eventId, request_summary }: Thread) {
    const event = world.events.find(eventId)!;
    const about = `We are preparing ${inFull(event)}, and are looking for:`;
    const question = "Could you tell us whether you are free, and what it would cost?";
    const body = letterOf(world, event, [about, request_summary, question].join("\n\n"));
    return { subject: `A quote for ${event.displayName}`, body };
  }

  const { addAction } = addCollection<Thread>(api, {
    path: "vendor-threads",
    kind: KIND,
    table: vendorThreads,
    only: ["list", "read", "create"],
    fields,
    // What they ask for is money too.
    also: (_, thread, user) => ({
      ...(!may(world, user, "event.finances", thread.eventId) && { quote: null, messages: [] }),
      draft: thread.status === "drafting" ? draftOf(thread) : null,
    }),
    check: ({ vendor_name, request_summary }) => ({
      vendor_name: !vendor_name.trim() && "Required",
      request_summary: !request_summary.trim() && "Required",
    }),
    // The defaults are cloned, or new threads would share one messages array. An address that was
    // sent wins; without one it is guessed from the website's host, as hello@ and the host, and
    // without a website it stays null.
    onCreate(thread) {
      const { vendor_email, website_url } = thread;
      const host = hostOf(website_url);
      return {
        ...structuredClone(threadFields),
        ...Object.fromEntries(Object.keys(fields).map((name) => [name, thread[name as keyof typeof fields]])),
        vendor_email: vendor_email ?? (host && `hello@${host}`),
        last_message_at: toIso(world.now()),
      };
    },
  });

  // Counts ended threads as well, but only an answer that the team hasn't acted on needs
  // attention: the seeds of event 101 give a count of 3, of which 1 needs attention.
  addTile("production", (_, id) => {
    const ofEvent = vendorThreads(world).all(({ eventId }) => eventId === id);
    const answered = ofEvent.filter(({ status }) => status === "replied" || status === "quote_received");
    return { count: ofEvent.length, needsAttention: answered.length };
  });

  // Throws instead of returning false, so the actions call it first, before an email can go out
  // for a thread that has ended.
  const isOpen = (thread: Thread) => {
    if (hasEnded(thread)) throw new Refusal(409, "This vendor has been settled already");
  };
  // Works on a thread that was answered too: it waits for the vendor again and keeps its earlier
  // quote. The address typed here replaces the stored one, so that accepting or declining later
  // writes to the same place.
  addAction("escalate", (thread, { user, sent }) => {
    isOpen(thread);
    const { vendor_email: to = "", subject = "", body = "" } = sent as Record<string, string>;
    refuseFields({
      vendor_email: !/^\S+@\S+\.\S+$/.test(to) && "Enter an email address",
      subject: !subject.trim() && "Required",
      body: !body.trim() && "Required",
    });
    return { ...write(thread, user, { subject, body }, to), vendor_email: to, status: "awaiting_vendor" };
  });
  // Looks at the quote and not at the status, so a vendor who quoted and then wrote again without
  // a price can still be accepted.
  addAction("confirm", (thread, { user }) => {
    isOpen(thread);
    if (!thread.quote) throw new Refusal(409, "There is no quote to accept");
    const letter = { subject: "We accept your quote", body: "Hello,\n\nWe accept your quote. See you there!" };
    return { ...write(thread, user, letter, thread.vendor_email!), status: "confirmed" };
  });
  addAction("decline", (thread, { user }) => {
    isOpen(thread);
    const letter = { subject: "We have decided otherwise", body: "Hello,\n\nThank you. We have decided otherwise." };
    // Whoever never heard from the event needn't hear of its decision.
    const told = thread.messages.length ? write(thread, user, letter, thread.vendor_email!) : {};
    return { ...told, status: "declined" };
  });

  const about = "Answer an event's email as the vendor who got it, with a quote or without.";
  addOutsidePage(api, { name: "vendor", title: "A vendor's desk", about }, (c) => {
    const { thread: chosen, sent } = c.req.query();
    const waiting = vendorThreads(world).all((thread) => !isOff(thread) && thread.messages.length > 0);
    if (sent) return html`<p class="card good">Your answer is on its way.</p>`;
    if (!waiting.length) return html`<p class="card">Nobody has written to a vendor.</p>`;
    return html`<form method="post" action="/_outside/vendor">
      <label
        >You are
        <select name="thread">
          ${waiting.map(
            ({ id, vendor_name }) =>
              html`<option value="${id}" ${id === chosen ? "selected" : ""}>${vendor_name}</option>`,
          )}
        </select></label
      >
      <label>Your answer <textarea name="text" required></textarea></label>
      <label>Price, if you quote one <input name="price" type="number" min="0" step="0.01" /></label>
      <label>What the price covers <input name="covers" /></label>
      <div class="row">
        <button>Answer</button>
        <button name="lost" value="1" class="quiet">We aren't available</button>
      </div>
    </form>`;
  });

  app.post("/_outside/vendor", async (c) => {
    const { thread: id, text = "", price, covers = "", lost } = await readForm(c);
    const thread = vendorThreads(world).find(id);
    if (!thread || isOff(thread)) return c.notFound();
    const currency = mainCurrencyOf(world.events.find(thread.eventId)!);
    // The form sends text, so an empty price keeps the earlier quote, while "0" is a price of
    // zero. "1180" in GBP is stored as 118,000.
    const quote = price
      ? { currency, amount_cents: toMinor(Number(price), currency), summary: covers, received_at: toIso(world.now()) }
      : thread.quote;
    const answered = thread.status === "confirmed" ? "confirmed" : "replied";
    // The button for not being available outranks a price, and a price outranks a mere reply: a
    // confirmed vendor who names a new one goes back to quote_received, while one who only writes
    // stays confirmed.
    const status = lost ? "lost" : price ? "quote_received" : answered;
    // Whoever was counted on and drops out waits for somebody to read it, or it would go unseen among the closed ones.
    const droppedOut = !!lost && thread.status === "confirmed" && { quote: null, status: "replied" };
    // Order matters: droppedOut comes last to overrule quote and status, and adds nothing when it
    // is false.
    amend(world, KIND, thread, { ...withMessage(thread, thread.vendor_name, text), quote, status, ...droppedOut });
    // A 303 makes the browser fetch the page anew, so that reloading it doesn't send the answer
    // twice.
    return c.redirect("/_outside/vendor?sent=1", 303);
  });
}
