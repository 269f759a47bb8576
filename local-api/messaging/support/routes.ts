/*
 * Lets a brand and the support staff work on conversations, and lets a fan answer from the outside
 * mailbox or phone. The brand's routes settle rights first and then read or change the thread row
 * in place; addAction gives the changing ones a common shape. Whole conversations, exports and
 * searches take their notes through notesFor, which holds back what is for staff alone. A public
 * note leaves through deliver with a reference to its thread, and the reply route follows that
 * reference back.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { readForm } from "../../outside/frame.ts";
import { messagesOf, sendMessage } from "../../outside/messages.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { customers } from "../../sales/customers.ts";
import type { UserRow, World } from "../../world.ts";
import { unsubscribed } from "../audiences.ts";
import {
  addAudit,
  addNote,
  openThread,
  supportThreads,
  tellTeam,
  type SupportNote,
  type ThreadRow,
} from "./threads.ts";

const BASE = "/api/brand/:brandId/support/threads";
/**
 * For each route name, the status it sets and the action it writes to the audit.
 */
const STATUS_CHANGES = {
  "mark-pending": ["pending", "marked_pending"],
  "mark-resolved": ["resolved", "marked_resolved"],
  reopen: ["reopened", "reopened"],
} as const;

type Sent = Record<string, unknown>;
/**
 * Anything but a string counts as empty, so lengthProblem calls a number or a missing field
 * "Required".
 */
const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");
/**
 * Gives false when the text fits: with a maximum of 200, 200 characters pass and 201 get the
 * message.
 */
const lengthProblem = (text: string, max: number) =>
  text ? text.length > max && `At most ${max} characters` : "Required";

/**
 * Private notes do reach the brand's people; only the audience "ksr_only" keeps a note from them.
 */
const notesFor = ({ notes }: ThreadRow, user: UserRow) =>
  notes.filter(({ audience }) => user.ksStaff || audience === "both");
/**
 * Takes notes and audit out before spreading the rest, so a list can't carry unfiltered notes. A
 * new field on ThreadRow shows up in answers unless it is taken out here as well.
 */
const listed = ({ notes: _notes, audit: _audit, brandId, id, ...rest }: ThreadRow) => ({
  id: Number(id),
  brand_id: Number(brandId),
  ...rest,
});
const detailed = (thread: ThreadRow, user: UserRow) => ({
  ...listed(thread),
  notes: notesFor(thread, user),
  audit: thread.audit,
});
/**
 * The role decides more than the label: deliver sends a note in a brand's own request only if its
 * role is "ksr_support".
 */
const authorOf = (user: UserRow) =>
  ({ author_role: user.ksStaff ? "ksr_support" : "brand_staff", author_label: nameOf(user) }) as const;

/**
 * Sends a public note to the contact. In a "brand_support" conversation the contact is on the
 * brand's side, so what the brand writes there is stored but not sent.
 */
function deliver(world: World, thread: ThreadRow, { content, author_role }: SupportNote): void {
  const { id: threadId, brandId, channel, contact_email, contact_phone } = thread;
  const isOwnRequest = channel === "brand_support";
  if (isOwnRequest && author_role !== "ksr_support") return;
  // The inbox reference is what makes the message answerable: the reply route refuses a message
  // without one and finds the conversation by its threadId.
  const sender = {
    from: isOwnRequest ? "Kestrune support" : world.brands.find(brandId)?.displayName,
    inbox: { brandId, threadId },
  };
  // A text has no separate body here, so its words travel as the subject.
  if (channel === "sms" && contact_phone) sendMessage(world, { ...sender, to: contact_phone, subject: content });
  else if (contact_email && !thread.notifications_paused)
    sendMessage(world, { ...sender, to: contact_email, subject: `Re: ${thread.subject}`, text: content });
}

/**
 * Accepts undefined because threadFor asks before it knows that the thread exists.
 */
const isSocial = (thread: ThreadRow | undefined) =>
  ["instagram_dm", "facebook_messenger"].includes(thread?.channel ?? "");

export function addSupportRoutes({ app, world }: Api): void {
  // The thread is looked up before the rights are checked, since its channel decides which right a
  // GET needs. Nothing about it is given away by that: another brand's thread gets the same 404 as
  // one that doesn't exist.
  function threadFor(c: Context): ThreadRow {
    const thread = supportThreads(world).find(c.req.param("threadId"));
    // Those who answer on social media read these there.
    const isReadThere = c.req.method === "GET" && isSocial(thread);
    const brand = brandFor(c, isReadThere ? "brand.social.inbox" : "brand.manage");
    if (thread?.brandId !== brand.id) throw new Refusal(404, "This conversation doesn't exist");
    return thread;
  }

  /** Answers with what `act` gives, else with the conversation. */
  const addAction = (name: string, act: (thread: ThreadRow, user: UserRow, sent: Sent) => object | void) =>
    app.post(`${BASE}/:threadId/${name}`, async (c) => {
      // The order counts: threadFor throws for a caller without the right before the body is read.
      const [thread, user, sent] = [threadFor(c), userOf(c, world), await readAttributes(c)];
      // The conversation is put together after act has run, so the answer shows the change.
      return c.json({ data: oncePerRequestKey(c, world, () => act(thread, user, sent) ?? detailed(thread, user)) });
    });

  app.get(BASE, (c) => {
    const [brand, user, query] = [brandFor(c, "brand.manage"), userOf(c, world), c.req.query()];
    // "active" stands for every status but "resolved". A filter that is missing or empty lets all
    // threads through.
    const fits = (thread: ThreadRow) =>
      (query.status === "active" ? thread.status !== "resolved" : !query.status || thread.status === query.status) &&
      (["channel", "assigned_to", "event_id"] as const).every((name) => !query[name] || thread[name] === query[name]);
    // Notes are searched as this user may see them; otherwise a hit would betray a staff-only
    // note. The newest activity comes first, which relies on times whose text sorts like the
    // moments themselves.
    const found = searchIn(
      supportThreads(world).all((thread) => thread.brandId === brand.id && fits(thread)),
      query,
      (one) => [
        one.subject,
        one.contact_name,
        one.contact_email,
        one.contact_phone,
        ...notesFor(one, user).map(({ content }) => content),
      ],
    ).toSorted((one, other) => other.last_activity_at.localeCompare(one.last_activity_at));
    const { rows, total, page, perPage } = pageOf(found, query, 25);
    // 51 threads at 25 a page make 3 pages, and none make 0.
    const paging = { total, current_page: page, per_page: perPage, total_pages: Math.ceil(total / perPage) };
    return c.json({ data: { threads: rows.map(listed), ...paging } });
  });

  app.post(BASE, async (c) => {
    const [brand, user, sent] = [brandFor(c, "brand.manage"), userOf(c, world), await readAttributes(c)];
    const [subject, content] = [textOf(sent.subject), textOf(sent.body)];
    refuseFields({ subject: lengthProblem(subject, 200), body: lengthProblem(content, 5000) });
    const thread = oncePerRequestKey(c, world, () => {
      // A priority other than "high" or "urgent" becomes "normal" without an error, and an event
      // that isn't found is left out.
      const opened = openThread(world, {
        brandId: brand.id,
        channel: "brand_support",
        assigned_to: "ksr_support",
        subject,
        priority: ["high", "urgent"].find((word) => word === sent.priority) ?? "normal",
        event_id: world.events.find(sent.event_id as string | undefined)?.id,
        contact_name: nameOf(user),
        contact_email: user.email,
      });
      // The thread must have been created by now, because addNote builds the note's id from the
      // thread's.
      addNote(opened, { ...authorOf(user), content }, world.now());
      return opened;
    });
    return c.json({ data: detailed(thread, user) }, 201);
  });

  app.get(`${BASE}/:threadId`, (c) => c.json({ data: detailed(threadFor(c), userOf(c, world)) }));

  app.get(`${BASE}/:threadId/export`, (c) => {
    const thread = threadFor(c);
    // Names the fields one by one, so a note's id, role and audience stay out of the transcript.
    const transcript = notesFor(thread, userOf(c, world)).map(({ created_at, author_label, visibility, content }) => ({
      created_at,
      author_label: visibility === "private" ? `${author_label} (internal note)` : author_label,
      content,
    }));
    return c.json({ data: { thread: listed(thread), transcript } });
  });

  addAction("notes", (thread, user, sent) => {
    const content = textOf(sent.content);
    // Only the exact word "public" sends anything to the contact; a missing or misspelt value
    // gives a private note. It has to be passed on, because addNote itself defaults to public.
    const visibility = sent.visibility === "public" ? "public" : "private";
    const audience = sent.audience === "ksr_only" ? "ksr_only" : "both";
    refuseFields({
      content: lengthProblem(content, 5000),
      visibility: visibility === "public" && isSocial(thread) && "Reply to this conversation in the social inbox",
      audience:
        audience === "ksr_only" && (!user.ksStaff || visibility === "public") && "Only for the staff's own notes",
    });
    // Returned at the end, so this action answers with the note and not with the conversation.
    const note = addNote(thread, { ...authorOf(user), content, visibility, audience }, world.now());
    if (visibility === "public") deliver(world, thread, note);
    return note;
  });

  addAction("reassign", (thread, user, sent) => {
    const assignee = textOf(sent.assignee);
    refuseFields({ assignee: !["brand", "ksr_support"].includes(assignee) && "Not a team" });
    // Compared before the assignment below; choosing the same team again leaves no audit entry.
    if (thread.assigned_to !== assignee) addAudit(thread, `assigned_to_${assignee}`, nameOf(user), world.now());
    thread.assigned_to = assignee;
  });

  for (const [name, [status, action]] of Object.entries(STATUS_CHANGES))
    addAction(name, (thread, user) => {
      // Repeating a change adds no second entry. Reopening a thread that is merely "open" counts
      // as a change.
      if (thread.status !== status) addAudit(thread, action, nameOf(user), world.now());
      thread.status = status;
    });

  addAction("resume-notifications", (thread, user) => {
    if (thread.notifications_paused) addAudit(thread, "notifications_resumed", nameOf(user), world.now());
    thread.notifications_paused = false;
  });

  // A fan answers from the mailbox or the phone: in the conversation that wrote to them, else in a new one.
  app.post("/_outside/messages/:id/reply", async (c) => {
    const message = messagesOf(world).find(c.req.param("id"));
    const content = textOf((await readForm(c)).text);
    // A message sent without an inbox can't be answered, and neither can any message with blank
    // text.
    if (!message?.inbox || !content) return c.notFound();
    const { to, subject, inbox } = message;
    const isEmail = to.includes("@");
    // The whole text must be the word, in any case: "stop" counts, "please stop" doesn't. The id
    // has the form the unsubscribe page uses, so it holds for this brand only. The text still goes
    // into the conversation.
    if (!isEmail && content.toUpperCase() === "STOP") unsubscribed(world).add({ id: `${inbox.brandId} ${to}` });
    const [fan] = customers(world).all(({ email, phone }) => email === to || phone === to);
    const thread =
      supportThreads(world).find(inbox.threadId) ??
      openThread(world, {
        brandId: inbox.brandId,
        contact_name: fan && nameOf(fan),
        ...(isEmail
          ? { channel: "email", subject: `Re: ${subject}`, contact_email: to }
          : { channel: "sms", subject: content.slice(0, 60), contact_phone: to }),
      });
    // Kept on the message, so a second answer to it lands in the conversation just opened.
    inbox.threadId = thread.id;
    const author_label = thread.contact_name ?? to;
    const origin = isEmail && { external_from_email: to, is_inbound_email: true };
    addNote(thread, { author_role: "visitor", author_label, content, ...origin }, world.now());
    if (thread.status === "resolved") addAudit(thread, "reopened", author_label, world.now());
    // "resolved" and "reopened" give "reopened"; "open" and "pending" give "open". The audit line
    // above needs the old status, so it comes first.
    thread.status = thread.status === "resolved" || thread.status === "reopened" ? "reopened" : "open";
    tellTeam(world, thread, author_label, content);
    // 303 makes the browser fetch the page with GET, so reloading it doesn't send the answer
    // again.
    return c.redirect(
      `/_outside/${isEmail ? "mailbox" : "texts"}?${new URLSearchParams({ q: to, replied: "1" })}`,
      303,
    );
  });
}
