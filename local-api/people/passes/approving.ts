// The event's rules may have somebody agree to a pass before it is issued.
import { typeOf } from "../../desks/pass-card.ts";
import { askForApproval, onApprovalSettled, withdrawApproval } from "../../workspace/approvals.ts";
import { amend } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { namedIn, passes, passGroups, type PassRow, type PassState } from "../passes.ts";

const subjectOf = ({ id }: PassRow) => ({ subject_kind: "pass", subject_id: Number(id) });

/** Asks about a pass that is new, or that reads otherwise than what was asked about before. */
export function review(world: World, pass: PassRow, requestedBy: string | null = null): Pick<PassState, "approval"> {
  const group = passGroups(world).find(pass.group_id ?? "");
  const left = group?.quota ? group.quota - namedIn(world, group.id).length : undefined;
  const request = askForApproval(world, pass.eventId, {
    ...subjectOf(pass),
    subject: {
      name: pass.person_name,
      detail: [typeOf(world, pass)?.name, pass.organisation].filter(Boolean).join(" · "),
    },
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
  return { approval: request ? { status: "pending" } : null };
}

/** Nobody needs to decide about a pass that has ended. */
export const stopReview = (world: World, pass: PassRow): void => withdrawApproval(world, pass.eventId, subjectOf(pass));

export const hearApprovers = (): void =>
  onApprovalSettled("pass", (world, { subject_id, status }) => {
    const pass = passes(world).find(subject_id ?? "");
    if (pass) amend(world, "pass", pass, { approval: { status }, ...(status === "declined" && { status }) });
  });
