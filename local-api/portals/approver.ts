/*
 * Shows an approver, by their link, the requests of one event that wait for them or that they
 * decided within the last day, and takes their decisions. Both routes open the link first and
 * answer with the same page, which is built anew after a decision. The link's subject says whose
 * turn and whose decisions count.
 */
import type { Api } from "../api.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { DAY } from "../clock.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { toIso } from "../times.ts";
import {
  approvals,
  decideApproval,
  showApproval,
  waitsFor,
  type ApprovalRow,
  type SentDecision,
} from "../workspace/approvals.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "./links.ts";

/** An approver's link; its subject is their customer id. */
export function addApproverLink({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "approver", eventId: "101", subjectId: "901", person: "Nora Vance" });

  /** What waits for the approver, and what they have decided in the last day. */
  function pageOf(link: LinkRow) {
    const yesterday = toIso(world.now().getTime() - DAY);
    const requests = approvals(world)
      .all(({ eventId }) => eventId === link.eventId)
      .flatMap((row) => {
        const own = row.decisions.findLast(({ by, at }) => String(by.customer_id) === link.subjectId && at > yesterday);
        if (!own && !waitsFor(world, row, link.subjectId)) return [];
        // A request that waits for them again shows no decision, even if they decided on it an
        // hour ago; null is what marks it as open.
        return { ...showApproval(world, row), decision: waitsFor(world, row, link.subjectId) ? null : own?.decision };
      });
    return { ...headerOfLink(world, link), requests };
  }

  app.get("/api/links/approver/:token", (c) => c.json({ data: pageOf(openLink(c, "approver")) }));

  app.post("/api/links/approver/:token/approvals/:id/decision", async (c) => {
    const link = openLink(c, "approver");
    const sent = await readAttributes<SentDecision>(c);
    const row = approvals(world).find(c.req.param("id"));
    // A request that isn't found gives undefined here, so it gets the same 404 as one of another
    // event.
    if (row?.eventId !== link.eventId) throw new Refusal(404, "This request doesn't exist any more");
    function decide(request: ApprovalRow): void {
      // Checked inside the keyed step: done before it, a resent decision would meet its own first
      // result and be refused as already_decided.
      if (!waitsFor(world, request, link.subjectId))
        throw new Refusal(409, "This no longer waits for you", { code: "already_decided" });
      decideApproval(world, request, { customer_id: Number(link.subjectId), name: link.person }, sent);
    }
    oncePerRequestKey(c, world, () => decide(row), sent);
    return c.json({ data: pageOf(link) });
  });
}
