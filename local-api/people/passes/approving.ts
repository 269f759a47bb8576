// The event's rules may have somebody agree to a pass before it is issued.
import { typeOf } from "../../desks/pass-card.ts";
import { askForApproval, onApprovalSettled, reasonForTeam } from "../../workspace/approvals.ts";
import { retellApproval, withdrawApproval } from "../../workspace/approvals.ts";
import { toIso } from "../../times.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { organisations } from "../organisations.ts";
import { freshPass, namedIn, passes, passFields, passGroups, type PassRow, type PassState } from "../passes.ts";

const subjectOf = ({ id }: PassRow) => ({ subject_kind: "pass", subject_id: Number(id) });
const detailOf = (world: World, pass: PassRow) =>
  [typeOf(world, pass)?.name, pass.organisation].filter(Boolean).join(" · ");

/**
 * Asks about a pass that is new, or that reads otherwise than what was asked about before. Until then it waits, also
 * where it was issued.
 */
export function review(world: World, pass: PassRow, requestedBy: string | null = null): Partial<PassState> {
  const group = passGroups(world).find(pass.group_id ?? "");
  // One of them is for this very person.
  const others = group && namedIn(world, group.id).filter(({ id }) => id !== pass.id);
  const left = group?.quota && others ? group.quota - others.length : undefined;
  const request = askForApproval(world, pass.eventId, {
    ...subjectOf(pass),
    subject: { name: pass.person_name, detail: detailOf(world, pass) },
    facts:
      left === undefined
        ? []
        : [left > 0 ? { key: "group_left", tone: "neutral", count: left } : { key: "group_full", tone: "warning" }],
    requested_by: requestedBy,
    about: {
      organisation_id: group?.organisation_id,
      pass_group_id: pass.group_id,
      credential_id: pass.credential_id,
    },
  });
  return request ? { approval: { status: "pending" }, status: "waiting" } : { approval: null };
}

type NewPass = Pick<PassRow, "eventId" | "person_name"> & Partial<Omit<PassRow, keyof WorkspaceRow>>;

/** A pass that comes without a request for it alone, for whose approvers `requestedBy` names who wants it. */
export function enterPass(world: World, values: NewPass, user?: UserRow, requestedBy?: string): PassRow {
  const at = toIso(world.now());
  const made = { version: 1, created_at: at, updated_at: at };
  const row = passes(world).create({ ...structuredClone({ ...passFields, ...freshPass }), ...values, ...made });
  Object.assign(row, review(world, row, requestedBy));
  announce(world, "pass", { after: row }, user);
  return row;
}

/** Its approvers read an organisation that is put right meanwhile. */
export const retellReview = (world: World, pass: PassRow): void =>
  retellApproval(world, pass.eventId, subjectOf(pass), detailOf(world, pass));

/** A new or changed rule holds for each pass that isn't issued, unless its approvers have been asked already. */
whenChanged<WorkspaceRow>("approval_rule", (world, { after }) => {
  const isOpen = ({ eventId, status, approval }: PassRow) =>
    eventId === after?.eventId && status === "waiting" && !approval;
  for (const pass of passes(world).all(isOpen)) {
    const { approval } = review(world, pass);
    if (approval) amend<PassRow>(world, "pass", pass, { approval });
  }
});

/** Nobody needs to decide about a pass that has ended. */
export const stopReview = (world: World, pass: PassRow): void => withdrawApproval(world, pass.eventId, subjectOf(pass));

export const hearApprovers = (): void =>
  onApprovalSettled("pass", (world, request) => {
    const { subject_id, status } = request;
    const pass = passes(world).find(subject_id ?? "");
    if (!pass) return;
    amend(world, "pass", pass, { approval: { status }, ...(status === "declined" && { status }) });
    // An outside team finds them gone from its page, and reads nowhere else why.
    const team = organisations(world).find(passGroups(world).find(pass.group_id ?? "")?.organisation_id ?? "");
    if (status === "declined" && team?.contact_email)
      sendEventEmail(world, pass.eventId, {
        to: team.contact_email,
        subject: `${pass.person_name} doesn't get a pass`,
        text: reasonForTeam(request) ?? "Ask the event team why.",
      });
  });
