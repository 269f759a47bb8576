import { table } from "../table.ts";
import type { World } from "../world.ts";
import { newCode, oneTimeTokens } from "../auth/one-time.ts";

/** An e-mail or a text message that the platform has sent. */
export interface Message {
  id: string;
  at: number;
  /** An e-mail address, or a phone number. */
  to: string;
  from?: string;
  replyTo?: string;
  /** All that a text message says. */
  subject: string;
  /** The body of an e-mail, plain or as HTML. */
  text?: string;
  html?: string;
  /** The same text as a page, which mail programs show in its place. */
  styled?: string;
  code?: string;
  link?: { label: string; path: string };
  /** The support inbox that a reply reaches, and the conversation that it joins. */
  inbox?: { brandId: string; threadId?: string };
  /** The act whose agent this is for. The reply may carry files. */
  act?: { eventId: string; talentBookingId: number };
}

export const messagesOf = table<Message>();

export const sendMessage = (world: World, message: Omit<Message, "id" | "at">): Message =>
  messagesOf(world).create({ ...message, at: world.now().getTime() });

/** The end of addresses at which nobody can tell whether an email has arrived. */
export const SILENT_HOST = "@silent-post.example";

export const lastMessageTo = (world: World, to: string): Message | undefined =>
  messagesOf(world)
    .all((message) => message.to.toLowerCase() === to.toLowerCase())
    .at(-1);

export const CODE_MINUTES = 10;

const codesOf = (world: World) => oneTimeTokens<string>(world, "codes", CODE_MINUTES);
const keyOf = (to: string): string => to.trim().toLowerCase();

/** Sends a six-digit code, which takes the place of the last one to that address or number. */
export function sendCode(world: World, to: string, subject: string): string {
  const code = newCode();
  codesOf(world).issue(code, keyOf(to));
  sendMessage(world, { to, subject, code });
  return code;
}

/** Whether this is the code that was sent; the right one works once. */
export function spendCode(world: World, to: string, code: string | undefined): boolean {
  const codes = codesOf(world);
  return !!code && codes.peek(keyOf(to)) === code && !!codes.spend(keyOf(to));
}
