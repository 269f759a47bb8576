/*
 * Keeps each event's register of risks and serves it over the API. Drafting and saving are
 * separate steps: one route proposes risks without adding them, and the batch route stores those
 * that the client sends back. Single risks go through the shared collection routes, under the same
 * check as a batch. A tile sums up the same table for an event.
 */
import type { Api } from "../api.ts";
import { readAttributes, refuseFields } from "../answers.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { dayAt } from "../events/event-rules.ts";
import { addCollection, enter, noText, workspaceTable } from "../workspace/collection.ts";
import { addTile } from "../workspace/tiles.ts";
import { draftRisks, type DraftedRisk } from "./risk-draft.ts";
import { seedRisks } from "./risk-seed.ts";

/**
 * These defaults serve the table, the batch route and the shared routes alike, so a change here
 * reaches all three.
 */
export const riskFields = {
  title: "",
  description: noText,
  category: noText,
  likelihood: 3,
  impact: 3,
  owner_name: noText,
  review_date: noText,
  mitigations: [] as string[],
  /** "open", "mitigated", "accepted" or "closed". */
  status: "open",
};

/** `source` is "manual", or "orin" for what the assistant drafted. */
export const risks = workspaceTable({ ...riskFields, source: "manual" }, seedRisks);

/**
 * An entry is false where the field is fine. The range is tested as "not within" so that NaN is
 * refused too: it fails both comparisons.
 */
const checkRisk = ({ title, likelihood, impact }: typeof riskFields) => ({
  title: !title.trim() && "Required",
  likelihood: !(likelihood >= 1 && likelihood <= 5) && "Must be 1 to 5",
  impact: !(impact >= 1 && impact <= 5) && "Must be 1 to 5",
});

addTile("risks", (world, eventId) => {
  const ofEvent = risks(world).all((risk) => risk.eventId === eventId);
  const open = ofEvent.filter(({ status }) => status === "open");
  const today = dayAt(world, eventId);
  // Anything but "open" counts as done, yet a mitigated or accepted risk still needs attention
  // once its review date has passed. A review due today isn't overdue.
  return {
    total: ofEvent.length,
    done: ofEvent.length - open.length,
    needsAttention: ofEvent.filter(
      ({ status, review_date }) => status !== "closed" && review_date && review_date < today,
    ).length,
  };
});

export function addRiskRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/risks";

  app.post(`${path}/draft`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { setting = "unknown", capacity = null } = await readAttributes<{ setting?: string; capacity?: number }>(c);
    const known = new Set(
      risks(world)
        .all(({ eventId }) => eventId === event.id)
        .map(({ title }) => title),
    );
    return c.json({
      data: { risks: draftRisks(world, event, setting, capacity).filter(({ title }) => !known.has(title)) },
    });
  });

  app.post(`${path}/batch`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ source: string; risks: DraftedRisk[] }>(c);
    // Drafts carry no description, owner or status, so the defaults go first and what was sent
    // overrides them.
    const rows = sent.risks.map((risk) => ({ ...riskFields, ...risk }));
    for (const row of rows) refuseFields(checkRisk(row));
    // A colleague may have added the same draft meanwhile.
    const isNew = ({ title }: DraftedRisk) =>
      !risks(world).all((known) => known.eventId === event.id && known.title === title).length;
    const create = () =>
      rows
        .filter(isNew)
        .map((row) => enter(world, "risk", risks, { ...row, eventId: event.id, source: sent.source }, user));
    // `create` is handed over, not called, so a repeated request needn't run it again. A second
    // run would find the titles already known and answer with an empty list.
    const created = oncePerRequestKey(c, world, create, sent);
    return c.json({ data: created.map(({ id, ...row }) => ({ ...row, id: Number(id) })) }, 201);
  });

  // `riskFields` has no `source`, so that isn't among the fields given to the shared routes.
  addCollection(api, { path: "risks", kind: "risk", table: risks, fields: riskFields, check: checkRisk });
}
