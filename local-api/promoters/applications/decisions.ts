// What a decision does to an application, to the team and to the applicant's mailbox.
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { sendMessage } from "../../outside/messages.ts";
import { joinTeam, permissions, roleOn } from "../../teams.ts";
import type { UserRow, World } from "../../world.ts";
import { readChoice } from "../commission/assignments.ts";
import { addPromoter, setCommission } from "../commission/people.ts";
import { choiceOf, libraryOf, type Made, type Tenant } from "../commission/settings.ts";
import { applicantOf, moveTo, OFFERED, type ApplicationRow, type Decision } from "./records.ts";
import { APPLY_PATH, eventTenant, settingsOf } from "./settings.ts";

export const UNDO_TAKES = 30 * SECOND;

export interface SentDecision {
  decision: Decision;
  scope?: "event" | "brand";
  notify_applicant?: boolean;
  message?: string;
  team_note?: string;
  questions?: string[];
  commission?: { mode: "none" | "structure"; structure_id?: number };
}

const OUTCOMES = { approve: "approved", decline: "declined", request_info: "needs_info" } as const;

/** Whoever has a commission of their own keeps it. */
function giveCommission(world: World, tenant: Tenant, id: string, wish: SentDecision["commission"], made: Made) {
  if (!wish) return undefined;
  if (choiceOf(world, tenant, id).mode !== "default") return { result: "already_set" };
  const structureId = libraryOf(world, tenant).find(
    (one) => one.id === String(wish.structure_id) && !one.archivedAt,
  )?.id;
  if (wish.mode === "structure" && !structureId) return { result: "unavailable" };
  setCommission(world, tenant, { mode: wish.mode, structureId, ...made }, [id]);
  return { result: "set", ...wish };
}

const teamOf = (world: World, row: ApplicationRow, { scope = "event" }: SentDecision): Tenant => ({
  scope,
  id: scope === "event" ? row.eventId : eventTenant(world, row.eventId).brandId,
});

/** Refuses a commission that can't be given any more, before anybody is approved without it. */
export function checkCommission(world: World, row: ApplicationRow, sent: SentDecision): void {
  if (sent.decision === "approve" && sent.commission) readChoice(world, teamOf(world, row, sent), sent.commission);
}

function approve(world: World, row: ApplicationRow, sent: SentDecision, by: string) {
  const applicant = applicantOf(world, row);
  addPromoter(world, applicant, []);
  const userId = (applicant.userId = applicant.id);
  const tenant = teamOf(world, row, sent);
  row.approval = { scope: tenant.scope, undoUntil: world.now().getTime() + UNDO_TAKES };
  if (roleOn(world, userId, tenant.scope, tenant.id)) return { already_on_team: true };
  const permission = joinTeam(world, userId, tenant.scope, tenant.id, "promoter");
  const made = () => ({ at: world.now().getTime(), by });
  const commission = giveCommission(world, tenant, userId, sent.commission, made());
  row.approval.undo = () => {
    permissions(world).remove(permission.id);
    if (commission?.result === "set") setCommission(world, tenant, { mode: "default", ...made() }, [userId]);
  };
  return { already_on_team: false, commission };
}

/** The entry of `changed`, or with a `reason` that of `skipped`. */
export function decide(
  world: World,
  user: UserRow,
  row: ApplicationRow,
  version: number | undefined,
  sent: SentDecision,
) {
  const { decision, message, team_note } = sent;
  const id = Number(row.id);
  if (row.status === OUTCOMES[decision]) return { id, reason: "already" };
  if (row.version !== version) return { id, reason: "moved" };
  if (!OFFERED[row.status].includes(decision)) return { id, reason: "not_allowed" };

  const at = world.now().getTime();
  moveTo(row, { at, actor_kind: "user", actor_name: nameOf(user), to_status: OUTCOMES[decision], message, team_note });
  const promoted = world.events.find(row.eventId)!;
  const event = promoted.displayName;
  const mail = (subject: string, link?: { label: string; path: string }) =>
    sendMessage(world, { to: applicantOf(world, row).email, subject, text: message, link });
  const changed = { id, status: row.status, version: row.version };

  if (decision === "request_info") {
    const own = settingsOf(world, eventTenant(world, row.eventId)).custom_questions;
    const questions = (sent.questions ?? []).map((key) => ({ key, label: own.find((one) => one.key === key)?.label }));
    row.request = { message: message ?? "", questions, by: nameOf(user), at };
    const path = `${APPLY_PATH}/${row.eventId}?token=${row.token}`;
    mail(`More about your application to promote ${event}`, { label: "Update your application", path });
    return changed;
  }
  if (decision === "decline") {
    if (sent.notify_applicant) mail(`Your application to promote ${event} was not successful`);
    return changed;
  }
  // The news waits until the approval can't be undone any more.
  const link = { label: "Your promoter link", path: shopPathOf(promoted, { ref: row.customerId }) };
  const welcome = () => row.version === changed.version && mail(`You are now a promoter of ${event}`, link);
  if (sent.notify_applicant) world.clock.after(UNDO_TAKES, welcome);
  return { ...changed, ...approve(world, row, sent, nameOf(user)) };
}

export function undoApproval(world: World, user: UserRow, row: ApplicationRow, version: number | undefined) {
  const id = Number(row.id);
  const at = world.now().getTime();
  if (row.status === "applied") return { id, reason: "already" };
  if (!row.approval || row.version !== version) return { id, reason: "moved" };
  if (at >= row.approval.undoUntil) return { id, reason: "undo_expired" };
  row.approval.undo?.();
  row.approval = undefined;
  moveTo(row, { at, actor_kind: "user", actor_name: nameOf(user), to_status: "applied" });
  return { id, status: row.status, version: row.version };
}
