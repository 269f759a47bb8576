/*
 * Holds the support conversations with their notes and audit, and fills the table with invented
 * ones. New threads, seeded or not, start from blankThread, and addNote and addAudit then append
 * to them. Both number an entry by the length of its list, so entries must not be removed.
 * tellTeam only sends messages about a thread and leaves the row as it is.
 */
import { sameAddress } from "../../auth/accounts.ts";
import { HOUR, MINUTE } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { sendMessage } from "../../outside/messages.ts";
import { chanceOf } from "../../sales/chance.ts";
import { madeUpCustomer } from "../../sales/customers.ts";
import { fans, nameOfFan } from "../../social/network/fans.ts";
import { table } from "../../table.ts";
import { managersOf } from "../../teams.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";

export interface SupportNote {
  id: number;
  author_role: "visitor" | "brand_staff" | "ksr_support";
  author_label: string;
  content: string;
  /**
   * "private" marks an internal note, which isn't sent to the contact.
   */
  visibility: "public" | "private";
  /**
   * "ksr_only" hides the note from the brand as well; the notes route refuses it together with
   * "public".
   */
  audience: "both" | "ksr_only";
  /**
   * The time as toApiTime writes it; addNote copies it to the thread's last_activity_at.
   */
  created_at: string;
  external_from_email?: string;
  is_inbound_email?: boolean;
}

export interface ThreadRow {
  id: string;
  brandId: string;
  event_id?: string;
  status: "open" | "pending" | "resolved" | "reopened";
  channel: string;
  priority: string;
  assigned_to: string;
  subject: string;
  summary?: string;
  contact_name?: string;
  contact_email?: string;
  contact_phone?: string;
  opened_at: string;
  last_activity_at: string;
  /**
   * Missing means not paused.
   */
  notifications_paused?: boolean;
  notes: SupportNote[];
  audit: { id: number; action: string; actor_label: string; created_at: string }[];
}

/**
 * What a caller must give; any other field of the row may come along and replaces the default.
 */
type NewThread = Pick<ThreadRow, "brandId" | "channel" | "subject"> & Partial<ThreadRow>;
type NewNote = Pick<SupportNote, "author_role" | "author_label" | "content"> & Partial<SupportNote>;

/**
 * Ids count from 1 within a thread, so two threads can share one.
 */
export function addAudit({ audit }: Pick<ThreadRow, "audit">, action: string, actor: string, at: Date): void {
  audit.push({ id: audit.length + 1, action, actor_label: actor, created_at: toApiTime(at) });
}

export function addNote(thread: ThreadRow, values: NewNote, at: Date): SupportNote {
  // The third note of thread 12 gets 12 * 1000 + 2 = 12002. Ids stay unique across threads up to
  // 1000 notes in each, and the thread's id must be numeric.
  const id = Number(thread.id) * 1000 + thread.notes.length;
  // The values come last and win over the defaults, even where a key is present but undefined;
  // leave such keys out.
  const note: SupportNote = { id, visibility: "public", audience: "both", created_at: toApiTime(at), ...values };
  thread.notes.push(note);
  // Not even the time may give a staff-only note away.
  if (note.audience === "both") thread.last_activity_at = note.created_at;
  return note;
}

/**
 * Makes new arrays at each call, so no two threads share their notes or audit. The "opened" entry
 * carries the contact's name, or an empty one when the name isn't known.
 */
function blankThread(values: NewThread, at: Date): Omit<ThreadRow, "id"> {
  const times = { opened_at: toApiTime(at), last_activity_at: toApiTime(at) };
  const thread = { status: "open" as const, priority: "normal", assigned_to: "brand", notes: [], audit: [], ...times };
  addAudit(thread, "opened", values.contact_name ?? "", at);
  return { ...thread, ...values };
}

export const openThread = (world: World, values: NewThread): ThreadRow =>
  supportThreads(world).create(blankThread(values, world.now()));

/** Somebody has written, and waits for an answer. */
export function tellTeam(world: World, thread: ThreadRow, writer: string, text: string): void {
  const { id, brandId, contact_email } = thread;
  const link = { label: "Answer", path: `/brand/${brandId}/support-inbox/${id}` };
  const readers = managersOf(world, brandId, "brand").map(({ email }) => email);
  // The brand's own address is considered only when the conversation has a contact e-mail address,
  // so a thread opened by a text goes to the managers alone.
  const contact = contact_email && String(world.brands.find(brandId)?.email ?? "").trim();
  // A manager who uses the brand's address gets one message, not two.
  if (contact && !readers.some((email) => sameAddress(email, contact))) readers.push(contact);
  for (const to of readers) sendMessage(world, { to, subject: `${writer} has written to you`, text, link });
}

// prettier-ignore
const TOPICS = [
  ["Tickets haven't arrived", "I paid an hour ago and the money has left my account, but there is no email. Can you send the tickets again?", "They're on their way again. Have a look in your spam folder too."],
  ["Step-free access", "My brother uses a wheelchair. Is there a step-free way in, and can I come along as his companion?", "The Mill Lane door is step-free, and a companion comes in for free."],
  ["Name on a ticket", "I can't make it any more. Can my friend go in my place?", "Of course. Send us their name and we'll change the ticket."],
  ["Charged twice", "There are two payments on my card for one order.", "One is only a reservation by your bank. It drops off within five days."],
  ["Lost property", "I left a green scarf in the cloakroom. Has it turned up?", "It has. The box office is open from noon."],
  ["Stage times", "What time does it finish? The last train is at 23:20.", "The last song ends by 22:45, and the station is ten minutes away."],
  ["Age limit", "Can I bring my 15-year-old daughter?", "Yes, from 14 with an adult."],
] as const;
/**
 * Nine channels against seven topics: both lists are walked by number, so a pairing returns only
 * after 63 threads. Threads 1 and 8 share a topic, and their channel is the same because "email"
 * is listed more than once.
 */
const CHANNELS = [
  "email",
  "concierge_widget",
  "web_form",
  "email",
  "sms",
  "instagram_dm",
  "facebook_messenger",
  "email",
  "other",
];
/**
 * Counts the brand's own request too: 499 come from seededThread, and the request gets id "500".
 */
const SEEDED_THREADS = 500;

function seededThread(world: World, number: number): ThreadRow {
  // Seeded by the number alone, not by the time.
  const chance = chanceOf(number * 131);
  const fan = madeUpCustomer(number);
  const [subject, question, answer] = TOPICS[(number - 1) % TOPICS.length]!;
  const channel = CHANNELS[(number - 1) % CHANNELS.length]!;
  // Thread n opens 2n hours before the world starts: thread 1 two hours before, thread 12 a full
  // day. Minutes count forward from there, so 25 and 26 still lie in the past.
  const after = (minutes: number) => new Date(Number(world.startedAt) - number * 2 * HOUR + minutes * MINUTE);
  const writer = fans(world).find(number);
  const name = writer ? nameOfFan(writer) : nameOf(fan);
  // Spreading false adds nothing. A thread from social media or "other" therefore has a name but
  // no address, and deliver has nowhere to send.
  const contact = {
    contact_name: name,
    ...(channel === "sms" && { contact_phone: fan.phone ?? "+447700900456" }),
    ...(["email", "concierge_widget", "web_form"].includes(channel) && { contact_email: fan.email }),
  };
  const priority = subject === "Charged twice" ? "high" : "normal";
  // The id has to be in place before addNote, which calculates with it.
  const thread = {
    id: String(number),
    ...blankThread({ brandId: "10", channel, subject, priority, ...contact }, after(0)),
  };
  addNote(thread, { author_role: "visitor", author_label: name, content: question }, after(0));
  // The first eight keep only the question and stay "open", as work waiting for an answer.
  if (number <= 8) return thread;

  addNote(thread, { author_role: "brand_staff", author_label: "Tobias Okafor", content: answer }, after(25));
  // 9 to 40 are drawn from a list with "pending" twice and "resolved" once; from 41 on all are
  // resolved.
  thread.status = number > 40 ? "resolved" : chance.oneOf(["pending", "pending", "resolved"] as const);
  addAudit(thread, `marked_${thread.status}`, "Tobias Okafor", after(26));
  return thread;
}

export const supportThreads = table<ThreadRow>((world) => {
  const threads = Array.from({ length: SEEDED_THREADS - 1 }, (_, at) => seededThread(world, at + 1));
  const ago = (minutes: number) => new Date(Number(world.startedAt) - minutes * MINUTE);
  // By position these are threads 1, 3 and 4. All lie within the first eight, so they hold just
  // the fan's question so far.
  const [first, , paused, disputed] = threads as [ThreadRow, ThreadRow, ThreadRow, ThreadRow];
  const team = { author_role: "brand_staff", author_label: "Tobias Okafor", visibility: "private" } as const;
  const staff = { author_role: "ksr_support", author_label: "Priya Nair" } as const;

  first.event_id = "101";
  first.priority = "urgent";
  first.summary =
    "Paid for two tickets but has had no email. The payment went through and the order is complete, so the email was probably filtered. Wants the tickets sent again before travelling.";
  // Thread 1 opened 120 minutes before the start, so notes at 90 and 60 keep the order of time.
  // Its last activity stays at 90, because the staff-only note doesn't move it.
  addNote(first, { ...team, content: "The order is paid. I'll send the tickets again." }, ago(90));
  addNote(
    first,
    { ...staff, visibility: "private", audience: "ksr_only", content: "Our mail provider is delaying this domain." },
    ago(60),
  );
  paused.notifications_paused = true;
  // Thread 3 opened 360 minutes before the start and thread 4 480, so 300 and 400 both fall after
  // the opening.
  addAudit(paused, "notifications_paused", "Kestrune", ago(300));
  disputed.assigned_to = "ksr_support";
  addAudit(disputed, "assigned_to_ksr_support", "Tobias Okafor", ago(400));

  const asker = { contact_name: "Mara Lindqvist", contact_email: "mara@lanternhall.example" };
  const about = {
    brandId: "10",
    channel: "brand_support",
    assigned_to: "ksr_support",
    subject: "A second card reader",
  };
  // The contact is the brand's own person here, which is why the question below has the role
  // "brand_staff" and not "visitor".
  const request = { id: String(SEEDED_THREADS), ...blankThread({ ...about, ...asker }, ago(700)) };
  addNote(
    request,
    {
      author_role: "brand_staff",
      author_label: asker.contact_name,
      content: "Can we have a second card reader for the box office?",
    },
    ago(700),
  );
  addNote(request, { ...staff, content: "Yes. One goes in the post today." }, ago(640));
  return [...threads, request];
});
