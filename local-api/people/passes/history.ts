/*
 * Tells a pass's history by comparing each saved version with the one before it. One version can
 * yield several entries, which share its time and its user.
 */
import { nameOf } from "../../names.ts";
import { versionsOf } from "../../workspace/changes.ts";
import type { World } from "../../world.ts";
import type { PassRow } from "../passes.ts";

function stepsBetween(before: PassRow, now: PassRow) {
  const photo = !before.photo_url ? "added" : now.photo_url ? "replaced" : "removed";
  const isSame = now.status === before.status;
  // False when nothing changed; "none" when a request that was there is gone.
  const approval = now.approval?.status !== before.approval?.status && (now.approval?.status ?? "none");
  const ofApproval: Record<string, object> = {
    pending: { kind: "updated", changes: { approval: "asked_again" } },
    none: { kind: "updated", changes: { approval: "no_longer_needed" } },
    approved: { kind: "approved" },
  };
  // A new status already tells how the approval went or that the pass was sent, so those two are
  // listed only while the status stays the same.
  const steps = [
    !isSame && { kind: "status_change", to_status: now.status, reason: now.reason },
    now.photo_url !== before.photo_url && { kind: "photo", changes: { action: photo } },
    now.handed_over_at && !before.handed_over_at && { kind: "handed_over" },
    isSame && now.sent_at !== before.sent_at && { kind: "resent" },
    isSame && approval && ofApproval[approval],
  ].filter((step) => !!step);
  // A change to other fields, such as the phone, still leaves one plain entry.
  return steps.length ? steps : [{ kind: "updated" }];
}

/** What has happened to a pass, the newest first. */
export function historyOf(world: World, pass: PassRow) {
  const versions = versionsOf(world, "pass", pass);
  const entries = versions.flatMap(({ record, userId, at }, place) => {
    const before = versions[place - 1]?.record;
    const user = world.users.find(userId ?? "");
    const steps = before ? stepsBetween(before as PassRow, record as PassRow) : [{ kind: "created" }];
    return steps.map((step) => ({ changes: {}, ...step, created_at: at, actor_name: user ? nameOf(user) : null }));
  });
  // Without any saved version, the pass's own creation time gives the single entry.
  const first = { kind: "created", changes: {}, created_at: pass.created_at, actor_name: null };
  return (entries.length ? entries : [first]).toReversed();
}
