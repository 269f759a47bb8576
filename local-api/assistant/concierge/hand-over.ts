// What the concierge can't answer goes to people: the visitor leaves an email address, and the inbox a conversation.
import { addNote, openThread, tellTeam } from "../../messaging/support/threads.ts";
import type { World } from "../../world.ts";
import type { WidgetRow } from "./widgets.ts";

interface Reply {
  answer: string;
  /** The question that an email address in the visitor's next message hands over. */
  about?: string;
}

const teamOf = ({ escalation_route: route }: WidgetRow) =>
  route === "brand" ? "the organiser's team" : "our support team";

export function offerHandOver(widget: WidgetRow, question: string): Reply {
  const team = teamOf(widget);
  // The platform's own widgets have no inbox here.
  if (!widget.brandId) return { answer: `I don't know that one. It's a question for ${team}.` };
  const isAboutTables = /\btables?\b/i.test(question);
  if (isAboutTables && !widget.accept_manual_table_enquiries)
    return { answer: "Tables can't be booked here just now." };
  const opening = isAboutTables ? "I can pass on your table enquiry." : "I don't know that one.";
  return { answer: `${opening} Leave your email address, and ${team} will reply.`, about: question };
}

export function handOver(world: World, widget: WidgetRow, about: string, message: string): Reply | undefined {
  const [email] = /[^\s@<>,]+@[^\s@<>,]+\.[a-z]{2,}/i.exec(message) ?? [];
  if (!email || !about || !widget.brandId) return undefined;
  const thread = openThread(world, {
    brandId: widget.brandId,
    event_id: widget.event_id ?? undefined,
    channel: "concierge_widget",
    assigned_to: widget.escalation_route === "brand" ? "brand" : "ksr_support",
    subject: about.slice(0, 200),
    contact_email: email,
  });
  const content = message.trim() === email ? about : `${about}\n\n${message}`;
  addNote(thread, { author_role: "visitor", author_label: email, content }, world.now());
  if (thread.assigned_to === "brand") tellTeam(world, thread, email, content);
  return { answer: `Thank you. We'll write to ${email}.` };
}
