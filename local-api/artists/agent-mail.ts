// What agents answer, with the files that they attach. Orin finds it in the brand's mailbox.
import { createHash } from "node:crypto";
import type { Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { messagesOf } from "../outside/messages.ts";
import { table } from "../table.ts";
import { changeOffer, offerTo, venueOffers } from "../venue-operations/offers.ts";
import type { World } from "../world.ts";
import { addSource, advanceOf } from "./advance-answers.ts";
import { agentPapers, takePaper } from "./agent-papers.ts";
import { readableText, takeDocument } from "./document-files.ts";
import { fileEmail } from "./mail/email-threads.ts";
import { dealsOf } from "./seed-deals.ts";

interface Attachment {
  file: File;
  text: string | undefined;
  digest: string;
}

interface AgentMail {
  id: string;
  eventId: string;
  talentBookingId: number;
  sender_email: string;
  sender_name: string | null;
  subject: string;
  text: string;
  files: Attachment[];
  isRead: boolean;
}

const agentMail = table<AgentMail>();

/**
 * Reads the whole file into memory to hash it, so papers are told apart by content and a renamed
 * copy still has the same digest. The upload routes use this too, which keeps digests from mail
 * and from uploads comparable.
 */
export async function attachmentOf(file: File): Promise<Attachment> {
  const digest = createHash("sha256")
    .update(new Uint8Array(await file.arrayBuffer()))
    .digest("hex");
  return { file, text: await readableText(file), digest };
}

/** The paper that is this very file. */
export const knownPaper = (world: World, eventId: string, digest: string) =>
  agentPapers(world).all((paper) => paper.eventId === eventId && paper.digest === digest)[0];

/** What an answer says of the offer, in the words that people use. */
function answerIn(text: string): string | null {
  // The order of the three tests decides. "Unfortunately we cannot accept" also holds a word of
  // acceptance, so a refusal has to be looked for first.
  if (/\b(declin|unfortunately|can't|cannot|not available|pass on)/i.test(text)) return "declined";
  // A changed condition or a sum of money outweighs a yes: "We accept, but for £900" is countered,
  // because £ followed by a digit matches before accept is tried.
  if (/\b(counter|instead|rather|could you|would need)\b|[£€$¥]\s?\d/i.test(text)) return "countered";
  return /\b(accept|agree|confirm|happy to|yes)/i.test(text) ? "accepted" : null;
}

/** Reads what has come since the last time. */
export function readMailbox(world: World, eventId: string) {
  const found = { files_found: 0, replies_read: 0 };
  for (const mail of agentMail(world).all((each) => each.eventId === eventId && !each.isRead)) {
    // Marked before anything else is done, so that the timer and the inbox check, which both end
    // up here, handle each mail once.
    mail.isRead = true;
    const { talentBookingId: talent_booking_id, sender_email, sender_name } = mail;
    const offer = offerTo(world, talent_booking_id);
    const answer = answerIn(mail.text);
    // Only an offer that still waits for an answer gets a suggestion, and its status is not
    // changed here. Other mail, such as one without a recognisable answer, becomes a source for
    // the act's advance, if there is one that isn't signed off.
    if (answer && offer && /^(sent|countered)$/.test(offer.status)) {
      changeOffer(world, offer, { reply_suggestion: { answer, quote: mail.text } });
      found.replies_read++;
    } else {
      const advance = advanceOf(world, talent_booking_id);
      const email = { kind: "email", from_name: sender_name, from_email: sender_email, text: mail.text } as const;
      if (advance && !advance.signed_off_at) addSource(world, advance, email, "orin");
    }
    // Built in the order of mail.files, so that place in the loop below points at the same file.
    // The id stays null for a file that the event already has as a paper.
    const attachments = mail.files.map(({ file: { name, size } }) => ({
      name,
      size,
      ingested_document_id: null as number | null,
    }));
    for (const [place, { file, text, digest }] of mail.files.entries()) {
      if (knownPaper(world, eventId, digest)) continue;
      const { id, download_url } = takeDocument(world, {
        eventId,
        file,
        text,
        source: "email_attachment",
        artistId: talent_booking_id,
      });
      takePaper(world, {
        eventId,
        talent_booking_id,
        filename: file.name,
        text: text ?? null,
        digest,
        file_url: download_url!,
        source: "email",
        sender_email,
        sender_name,
      });
      attachments[place]!.ingested_document_id = Number(id);
      found.files_found++;
    }
    const from = { name: sender_name ?? sender_email, email: sender_email };
    const { subject, text: body } = mail;
    // Comes after the loop because the attachments get their document ids there. The mail is filed
    // even when it held no answer and no new file.
    fileEmail(world, { eventId, subject, from, body, attachments, talentBookingId: talent_booking_id });
  }
  return found;
}

export function addAgentMail({ app, world }: Api): void {
  for (const deal of dealsOf(world).filter(({ eventId, has }) => eventId === "101" && !has("sent"))) {
    const { name, agentEmail: to, eventId, actId } = deal;
    const event = world.events.find(eventId)?.displayName;
    const id = `offer-${actId}`;
    // The id is built from the act, so running this again on a world that has the message adds no
    // second one.
    if (messagesOf(world).find(id)) continue;
    messagesOf(world).add({
      id,
      at: world.startedAt.getTime(),
      to,
      subject: `An offer for ${name}`,
      text: `We would love to have ${name} at ${event}. Do you accept?`,
      act: { eventId, talentBookingId: Number(actId) },
    });
  }

  // An agent answers from the mailbox.
  app.post("/_outside/agents/:id/reply", async (c) => {
    const message = messagesOf(world).find(c.req.param("id"));
    const form = await c.req.formData();
    // A form whose file field is left empty still submits a File of size 0, which is dropped here.
    const files = form.getAll("files").filter((file) => file instanceof File && file.size > 0) as File[];
    if (!message?.act) return c.notFound();
    const { eventId, talentBookingId } = message.act;
    const [offer] = venueOffers(world).all((each) => each.agent_email === message.to);
    agentMail(world).create({
      eventId,
      talentBookingId,
      sender_email: message.to,
      sender_name: offer?.agent_name ?? null,
      subject: message.subject,
      text: String(form.get("text") ?? ""),
      files: await Promise.all(files.map(attachmentOf)),
      isRead: false,
    });
    // Orin looks by itself, too.
    world.clock.after(10 * MINUTE, () => readMailbox(world, eventId));
    // Status 303 has the browser fetch the mailbox with GET, so that reloading the page doesn't
    // send the reply twice.
    return c.redirect(`/_outside/mailbox?${new URLSearchParams({ q: message.to, replied: "1" })}`, 303);
  });
}
