// The conversations that Orin has found in the brand's mailboxes, filed under the event that they are about.
import { refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { HOUR } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { toIso } from "../../times.ts";
import { addCollection, amend, enter, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { runPipeline } from "../../workspace/pipeline.ts";
import { taskSources } from "../../workspace/tasks/suggestions.ts";
import type { World } from "../../world.ts";
import { isAboutAct } from "../artists.ts";
import { acceptedTaskOf, followUpsIn, type FollowUp } from "./follow-ups.ts";

/**
 * Keeps email conversations per event and reads each incoming email by fixed patterns, without a
 * model or service. An email joins the conversation that matches its event, subject and sender, or
 * begins a new one; then its message and a fresh reading are written to the row and the pipeline
 * runs. The seeded rows go through the same helpers, so they have the shape of filed ones. The
 * routes let a team list, read, mark and answer conversations, and the action items are also
 * offered as task suggestions.
 */
const KIND = "email_thread";

interface EmailMessage {
  id: number;
  from_name: string;
  sent_at: string;
  body: string;
  attachments: { name: string; size: number; ingested_document_id: number | null }[];
}

/**
 * These are the defaults of a new row as well as its type. The arrays here are single objects, so
 * a new row needs its own copy of them.
 */
const threadFields = {
  subject_line: "",
  participants: [] as { name: string; email: string }[],
  subject_kind: "event",
  subject_id: noText,
  classification: noText,
  priority: "medium",
  summary: "",
  is_spam: false,
  handling_status: "open",
  last_message_at: "",
  analyzed_at: noText,
  messages: [] as EmailMessage[],
  action_items: [] as FollowUp[],
};
type ThreadRow = WorkspaceRow & typeof threadFields;

/**
 * The first match wins, so the order decides: an email that names both an invoice and a contract
 * is "payment". The subject is tested along with the body, which is how "Late menu for the opening
 * night" becomes "catering" although its body names no food. Without a match the class is
 * "general".
 */
const CLASSES: [string, RegExp][] = [
  ["payment", /\binvoice|payment|deposit\b/i],
  ["contract", /\bcontract|sign(ed)?\b/i],
  ["catering", /\bmenu|catering|vegetarian\b/i],
  ["logistics", /\bflight|train|pickup|van\b/i],
  ["artist_booking", /\boffer|accept|fee|set\b/i],
];

/**
 * Makes a reply's subject equal to the one it answers: "Re: Late menu" gives "Late menu". It takes
 * off one prefix, not a chain of them.
 */
const bare = (subject: string) => subject.replace(/^(re|fwd?):\s*/i, "").trim();

interface Email {
  eventId: string;
  subject: string;
  from: { name: string; email: string };
  body: string;
  sentAt?: string;
  attachments?: EmailMessage["attachments"];
  /** The act that it is about. */
  talentBookingId?: number;
}

/** What Orin understands of a conversation's newest email. */
const read = (thread: Pick<ThreadRow, "subject_line" | "action_items">, { body }: Email, at: string) => ({
  analyzed_at: at,
  classification: CLASSES.find(([, words]) => words.test(`${thread.subject_line} ${body}`))?.[0] ?? "general",
  priority: /\b(today|urgent|asap|tonight)\b/i.test(body) ? "urgent" : "medium",
  summary: body
    .split(/(?<=[.!?])\s+/)
    .slice(0, 2)
    .join(" "),
  action_items: [...thread.action_items, ...followUpsIn(body, thread.action_items.length)],
});

/**
 * Clones the defaults so that conversations don't share their arrays. A missing or zero
 * `talentBookingId` spreads nothing and the subject stays the event; 2 gives the kind "artist" and
 * the id "2".
 */
function startOf({ eventId, subject, from, talentBookingId }: Email) {
  return {
    ...structuredClone(threadFields),
    eventId,
    subject_line: bare(subject),
    participants: [from],
    ...(talentBookingId && { subject_kind: "artist", subject_id: String(talentBookingId) }),
  };
}

/**
 * Builds a new list instead of pushing to the old one. Ids are places in the list, so the first
 * message is 1 and the next 2; they stay unique as long as no message is taken out.
 */
const withMessage = (
  { messages }: Pick<ThreadRow, "messages">,
  { from, body, attachments = [] }: Email,
  at: string,
) => ({
  last_message_at: at,
  messages: [...messages, { id: messages.length + 1, from_name: from.name, sent_at: at, body, attachments }],
});

const emailThreads = workspaceTable(threadFields, ({ startedAt }) => {
  const about = (id: string, hours: number, email: Omit<Email, "eventId">, more: Partial<ThreadRow> = {}) => {
    // Times count back from the world's start, so the examples keep their age whenever the world
    // begins.
    const at = toIso(+startedAt - hours * HOUR);
    const full = { eventId: "101", ...email };
    const fresh = startOf(full);
    // Later spreads win: the message and the reading replace the defaults, and `more` has the last
    // word, which is how "903" becomes spam. For "902" the reading gives "logistics" because of
    // "van", and two action items, "Confirm the load-in time" and "Send us the parking permit for
    // one van".
    return { id, ...fresh, ...withMessage(fresh, full, at), ...read(fresh, full, at), ...more };
  };
  return [
    about("902", 70, {
      subject: "Rider for Juniper Vale",
      from: { name: "Nadia Brandt", email: "nadia.brandt@northlight-agency.example" },
      body: "The band has changed its rider: two more monitor wedges and no smoke on stage. Could you confirm the load-in time? Please send us the parking permit for one van.",
      talentBookingId: 2,
    }),
    about(
      "903",
      52,
      {
        subject: "You have won a stage",
        from: { name: "Prize Centre", email: "claims@prize-centre.example" },
        body: "Send your bank details today to claim your free stage.",
      },
      { is_spam: true, action_items: [] },
    ),
    about("904", 28, {
      subject: "Invoice for the harbour permits",
      from: { name: "Harbour Office", email: "permits@harbour-office.example" },
      body: "The invoice for the quayside is due at the end of the month. The noise limit stays at 75 dB after 22:00.",
    }),
    about("901", 5, {
      subject: "Late menu for the opening night",
      from: { name: "Harbour Catering", email: "orders@harbour-catering.example" },
      body: "We can serve until one. Please send us the final head count. We need it five days before the event.",
    }),
  ];
});

/** Files an email with its conversation, and reads it. */
export function fileEmail(world: World, email: Email): void {
  const at = toIso(world.now());
  // The subject must match to the letter once its prefix is off. `participants` holds whoever
  // began the conversation, so the same subject from another address starts a conversation of its
  // own.
  const isSame = (thread: ThreadRow) =>
    thread.eventId === email.eventId &&
    thread.subject_line === bare(email.subject) &&
    thread.participants.some((person) => person.email === email.from.email);
  // A new row starts without messages; the amend below adds the first one, so new and known
  // conversations take the same path.
  const thread =
    emailThreads(world).all(isSame)[0] ?? enter(world, KIND, emailThreads, { ...startOf(email), last_message_at: at });
  // A new email reopens a conversation that was already answered. Class, priority and summary are
  // replaced by those of the new body, while action items add up: after two known ones the next
  // gets the id "3", so tasks made from the earlier ones still point to the right item. `is_spam`
  // isn't touched, so a conversation marked as spam stays so.
  amend(world, KIND, thread, {
    ...withMessage(thread, email, at),
    ...read(thread, email, at),
    handling_status: "open",
  });
  const brandId = world.events.find(email.eventId)?.ownerId ?? "";
  // Runs for every filed email, not just the first of a conversation, and after the amend, so the
  // row already holds the new message.
  runPipeline(world, "thread", { brandId, id: thread.id, title: thread.subject_line, eventId: email.eventId });
}

taskSources.set(KIND, (world, eventId, id) => {
  const thread = emailThreads(world).find(id);
  // An unknown id fails the first test, since its event is undefined. Spam suggests no tasks, even
  // where it has action items.
  if (thread?.eventId !== eventId || thread.is_spam) return undefined;
  const { subject_line: label, subject_kind, subject_id, action_items } = thread;
  return {
    id,
    label,
    subject_kind,
    subject_id,
    items: action_items.map(({ id: itemId, title, suggested_due_date }) => ({
      id: itemId,
      title,
      due_date: suggested_due_date ?? undefined,
    })),
  };
});

export function addEmailThreadRoutes(api: Api): void {
  const { world } = api;
  // There is no "create" here, because conversations begin in `fileEmail`. What a team may change
  // is the class, the spam mark and the handling status.
  const { addAction } = addCollection<ThreadRow>(api, {
    path: "email-threads",
    kind: KIND,
    section: "inbox",
    table: emailThreads,
    only: ["list", "read", "change"],
    fields: { classification: null, is_spam: false, handling_status: "open" },
    readers: "event.inbox",
    writers: "event.replyToEmail",
    // The task's id is looked up for each answer and not stored on the item, so it follows the
    // tasks as they are now. It is null until a task from this very item is accepted.
    also: (_, { id, action_items }) => ({
      action_items: action_items.map((item) => ({ ...item, accepted_task_id: acceptedTaskOf(world, KIND, id, item) })),
    }),
  });

  addAction("reply", (thread, { user, sent }) => {
    const { body = "" } = sent as { body?: string };
    // Refuses an empty or blank reply before anything is sent.
    refuseFields({ body: !body.trim() && "Write your reply first" });
    // The first participant is the sender who began the conversation.
    const [to] = thread.participants;
    const subject = `Re: ${thread.subject_line}`;
    // Zero stands for "not about an act" and leaves `act` out of the email below.
    const talentBookingId = isAboutAct(thread.subject_kind) ? Number(thread.subject_id) : 0;
    // Sending comes before the message is returned for the row, so if it throws, the conversation
    // doesn't show a reply that never went out.
    sendEventEmail(world, thread.eventId, {
      to: to!.email,
      from: nameOf(user),
      subject,
      text: body,
      ...(talentBookingId && { act: { eventId: thread.eventId, talentBookingId } }),
    });
    const from = { name: nameOf(user), email: user.email };
    const email = { eventId: thread.eventId, subject, from, body };
    // The reply joins the messages but isn't read: class, summary and action items still describe
    // the last incoming email. The user isn't added to the participants either, so the next reply
    // still goes to the sender.
    return { ...withMessage(thread, email, toIso(world.now())), handling_status: "replied" };
  });
}
