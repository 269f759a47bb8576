// An issued pass has a code, which its holder gets by email.
import { typeOf } from "../../desks/pass-card.ts";
import { shareWord } from "../../names.ts";
import { toIso } from "../../times.ts";
import { amend } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { forgetFoodNeeds } from "../food-needs.ts";
import type { PassRow } from "../passes.ts";
import type { PersonRef } from "../person-ref.ts";
import { personOf } from "../person.ts";

export const holderOf = (world: World, pass: PassRow) =>
  pass.person_kind ? personOf(world, pass as PersonRef) : undefined;
export const emailOf = (world: World, pass: PassRow) => (pass.person_kind ? holderOf(world, pass)?.email : pass.email);

const codeOf = ({ eventId, id }: PassRow): string => `PASS-${eventId}-${id}`;

export function sendPass(world: World, pass: PassRow, to: string): void {
  const event = world.events.find(pass.eventId)!.displayName;
  const type = typeOf(world, pass)?.name ?? "";
  const text = `Your ${type} pass for ${event}.\n\nShow this code at the staff gate, or to collect your badge.`;
  sendEventEmail(world, pass.eventId, { to, subject: `Your pass for ${event}`, text, code: pass.qr_code ?? undefined });
}

export function issue(world: World, pass: PassRow, user?: UserRow): void {
  const to = emailOf(world, pass);
  const sent_at = to ? toIso(world.now()) : null;
  amend(world, "pass", pass, { status: "issued", qr_code: pass.qr_code ?? codeOf(pass), sent_at }, user);
  if (to) sendPass(world, pass, to);
}

type Holder = Pick<PassRow, "person_name" | "email">;

/** Whether a pass or a place was given to another person, rather than their name or address put right. */
export const isGivenAway = (before: Holder, after: Holder): boolean =>
  after.person_name !== before.person_name &&
  (after.email !== before.email || !shareWord(before.person_name, after.person_name));

/**
 * For a pass whose holder or their address is another: it goes there, too. Once it is somebody else's, the code before
 * lets nobody in any more, the photo and the food needs aren't theirs, and they have yet to collect it. Otherwise a
 * badge that was printed works on.
 */
export function handOn(world: World, pass: PassRow, isSomebodyElse: boolean, user?: UserRow): void {
  const qr_code = pass.qr_code && `${codeOf(pass)}-${pass.version}`;
  if (isSomebodyElse) {
    amend(world, "pass", pass, { qr_code, photo_url: null, handed_over_at: null }, user);
    if (!pass.person_kind) forgetFoodNeeds(world, { person_kind: "pass", person_id: Number(pass.id) }, user);
  }
  if (pass.status === "issued") issue(world, pass, user);
}
