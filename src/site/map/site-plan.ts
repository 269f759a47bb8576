/*
 * Defines the records of an event's site plan and the queries and writes that work on them.
 * Answers are parsed into the records at the top, from which the types are inferred, so a field is
 * added in one place. The queries share one root path, and the actions take that same root and the
 * links' query key from them, so that a write refreshes exactly what was read. Changes to an
 * existing record send the version of the caller's copy, which means that callers must pass the
 * record as they last read it.
 */
import { queryOptions } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { textOr } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { errorItemsOf } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";
import {
  contentOf,
  dictionary,
  field,
  flag,
  id,
  list,
  number,
  optional,
  parse,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { linkState } from "@/workspace/link-state";
import { siteMapPaths } from "../site-map";

/**
 * The words by which a rule names a group of traders. An empty list stands for no such group,
 * which changes how the rule is put into a sentence.
 */
const Words = record({ words: list(text) });

/** Where traders may stand, as the event team has said it and as Orin has read it. */
export const SitePlanRule = record({
  id,
  text,
  /** One of `RULE_KINDS`. */
  kind: text,
  params: record({
    traders: Words,
    others: Words,
    /** Places of the map. */
    items: list(id),
    metres: optional(number),
    zoneId: optional(id),
    max: optional(number),
    amps: optional(number),
  }),
  version: number,
});
/**
 * Shares its name with the record above: as a value it parses, as a type it describes the parsed
 * result. The other pairs below work the same way.
 */
export type SitePlanRule = Infer<typeof SitePlanRule>;

export const RULE_KINDS = ["keep_apart", "keep_near", "zone_cap", "keep_clear", "power_supply"] as const;

/**
 * Trader names by id. Answers bring their own, so that findings and placements, which hold ids
 * alone, can be shown without a separate read of the traders.
 */
const names = dictionary(text);
/** Set where a distance is in metres, whatever the value. */
const isSet = field((value) => value !== undefined && value !== null && value !== false);

export const SitePlanFinding = record({
  code: text,
  /** "blocker" must be fixed, "warning" is worth a look. */
  severity: textOr("warning"),
  traderIds: list(id),
  mapItemIds: list(id),
  values: record({
    place: text,
    zone: text,
    count: number,
    max: number,
    needed: number,
    amps: number,
    metres: isSet,
    distance: optional(number),
    limit: number,
    hasM2: number,
    neededM2: number,
  }),
});
export type SitePlanFinding = Infer<typeof SitePlanFinding>;

const SitePlanCheck = record({
  findings: list(SitePlanFinding),
  blockers: number,
  warnings: number,
  /** Counted alone, whatever the server says of each. */
  unplaced: list(field(Boolean)),
  freePitches: number,
  tradersCapped: flag,
  /** The names of those whom the findings are about. */
  traders: names,
});
export type SitePlanCheck = Infer<typeof SitePlanCheck>;

export const PlacementReason = record({
  code: text,
  ruleId: optional(id),
  place: text,
  distance: optional(number),
  metres: isSet,
  count: number,
  max: number,
  amps: number,
  left: number,
  hasM2: number,
  neededM2: number,
});
export type PlacementReason = Infer<typeof PlacementReason>;

/**
 * Approving sends back just the two ids. The reasons are there for display.
 */
const PitchPlacement = record({ mapItemId: id, salesVendorId: id, reasons: list(PlacementReason) });
type PitchPlacement = Infer<typeof PitchPlacement>;

/** Traders who were left without a pitch, each with the reason. */
const leftOut = list(record({ salesVendorId: id, code: text }));

/**
 * The version sits on the inner proposal, and approving and rejecting both take it from there.
 */
const PitchPlan = record({
  proposal: record({
    id,
    version: number,
    /** "failed" once nobody could be placed by it. */
    status: text,
    payload: record({ placements: list(PitchPlacement) }),
  }),
  notPlaced: leftOut,
  traders: names,
});
export type PitchPlan = Infer<typeof PitchPlan>;

/**
 * The answer to an approval. It counts those placed and lists those skipped, so an approval that
 * succeeds may still have left some of the chosen traders out.
 */
const PlanOutcome = record({ placed: number, skipped: leftOut, traders: names });
export type PlanOutcome = Infer<typeof PlanOutcome>;

const SiteMapLink = record({
  id,
  name: text,
  /** One of `AUDIENCES`. */
  audience: text,
  state: linkState,
  expiresAt: text,
  viewCount: number,
  /** The page's address, told only to whoever makes the link. */
  path: optional(text),
  version: number,
});
export type SiteMapLink = Infer<typeof SiteMapLink>;

export const AUDIENCES = ["emergency", "accessibility", "supplier"] as const;

const MoveRequest = record({
  id,
  salesVendorId: id,
  traderName: text,
  pitchName: optional(text),
  reason: text,
  status: textOr("open"),
  note: optional(text),
  createdAt: text,
  version: number,
});
export type MoveRequest = Infer<typeof MoveRequest>;

/**
 * Shared by the check and the plan, since both depend on the map, its places, the traders and the
 * rules. The remaining reads each name the one kind they consist of.
 */
const follows = ["site_map", "site_map_item", "sales_vendor", "site_plan_rule", "site_plan"];

/** All that is read of an event's site plan, each below `root`. */
export function sitePlanQueries(eventId: string) {
  // The second of the map's paths is the root of the site plan. Both of them are refreshed once
  // traders have been placed.
  const [, root] = siteMapPaths(eventId);
  return {
    root,
    rules: { ...listQuery({ path: `${root}/rules`, of: SitePlanRule }), meta: { follows: ["site_plan_rule"] } },
    check: { ...recordQuery({ path: `${root}/check`, of: SitePlanCheck }), meta: { follows } },
    /** Null while there is no plan to decide on. */
    plan: queryOptions({
      queryKey: keyOfPath(`${root}/plan`),
      // Content that isn't an object becomes null instead of being parsed, so "no plan" can't turn
      // into a plan with blank fields. It has to be null, as React Query doesn't accept undefined
      // as a query's data.
      async queryFn({ signal }): Promise<PitchPlan | null> {
        const plan = contentOf((await apiClient.get(`${root}/plan`, { signal })).data);
        return isObject(plan) ? parse(PitchPlan, plan) : null;
      },
      meta: { follows },
    }),
    links: { ...listQuery({ path: `${root}/links`, of: SiteMapLink }), meta: { follows: ["site_map_link"] } },
    moves: { ...listQuery({ path: `${root}/moves`, of: MoveRequest }), meta: { follows: ["site_map_move"] } },
  };
}

/** Why the server kept a trader from a pitch: what the pitch check finds there. */
export function refusedFindings(failure: unknown) {
  // Only the first error item is read. A failure without items, or without `meta`, leaves `data`
  // undefined, and that is what the parser is given.
  const { data } = errorItemsOf(failure)[0]?.meta ?? {};
  return parse(record({ findings: list(SitePlanFinding), traders: names }), data);
}

interface Answer {
  move: MoveRequest;
  note: string;
  notify: boolean;
}

interface NewMapLink {
  name: string;
  audience: string;
  mapItemIds: string[];
  /** A moment, as the API writes it. */
  expiresAt: string | null;
}

/** What the event team does about its pitches, links and requests. */
export function useSiteMapActions(eventId: string) {
  // The prefix applies to each key used here, so "stopTitle" is looked up as `links.stopTitle`.
  const { t } = useTranslation("eventSitePlan", { keyPrefix: "links" });
  const { root, ...reads } = sitePlanQueries(eventId);
  const failure = (refusal: unknown) => describeSectionFailure("eventSitePlan", refusal);
  // A changed rule can alter what the check finds, so the check is read again along with the
  // rules.
  const afterRules = { failure, refreshes: { path: [`${root}/rules`, `${root}/check`] } };
  // Placing touches the map's places, all that lies below the plan's root and the event's traders,
  // so approving a plan and approving a move share this wider refresh.
  const afterPlacing = { failure, refreshes: { path: [...siteMapPaths(eventId), `event/${eventId}/sales-vendors`] } };
  const afterLinks = { failure, refreshes: { queryKey: reads.links.queryKey } };
  // A record at version 4 gives `{ expected_version: 4 }`, which tells the server on which state
  // the change was based.
  const based = ({ version }: { version: number }) => ({ expected_version: version });

  return {
    addRule: useWrite({
      ...afterRules,
      write: (words: string, attempt) =>
        apiClient.post(`${root}/rules`, { text: words }, { ...attempt, keyInBody: true }),
    }),
    changeRule: useWrite({
      ...afterRules,
      write: ({ rule, change }: { rule: SitePlanRule; change: { kind: string; params: object } }, attempt) =>
        apiClient.patch(`${root}/rules/${rule.id}`, { ...change, ...based(rule) }, attempt),
    }),
    removeRule: useWrite({
      ...afterRules,
      // The expected version travels in the query parameters here, while the other versioned
      // writes put it in the body.
      write: (rule: SitePlanRule, attempt) =>
        apiClient.delete(`${root}/rules/${rule.id}`, { ...attempt, params: based(rule) }),
    }),
    /** For some zones only, if any are named. */
    makePlan: useWrite({
      failure,
      refreshes: { path: `${root}/plan` },
      // Ids are strings in this program and numbers in the request. An empty list is sent as it is
      // and limits the plan to no zone in particular.
      write: ({ zoneIds }: { zoneIds: string[] }, attempt) =>
        apiClient.post(`${root}/plan`, { zone_ids: zoneIds.map(Number) }, attempt),
    }),
    approvePlan: useWrite({
      ...afterPlacing,
      // The placements are passed apart from the plan, so a caller can approve a part of what was
      // proposed. The version is still that of the whole proposal.
      write: async ({ plan, placements }: { plan: PitchPlan; placements: PitchPlacement[] }, attempt) => {
        const chosen = placements.map(({ mapItemId, salesVendorId }) => ({
          map_item_id: Number(mapItemId),
          sales_vendor_id: Number(salesVendorId),
        }));
        const body = { placements: chosen, ...based(plan.proposal) };
        return readAnswer(PlanOutcome, await apiClient.post(`${root}/plan/${plan.proposal.id}/approve`, body, attempt));
      },
    }),
    rejectPlan: useWrite({
      failure,
      refreshes: { path: `${root}/plan` },
      // Nothing has been placed by a plan that is turned down, so reading the plan again is
      // enough.
      write: ({ proposal }: PitchPlan, attempt) =>
        apiClient.post(`${root}/plan/${proposal.id}/reject`, based(proposal), attempt),
    }),
    makeLink: useWrite({
      ...afterLinks,
      // The place ids are taken out before the general conversion, because they need a key of
      // their own and have to become numbers.
      write: async ({ mapItemIds, ...link }: NewMapLink, attempt) => {
        const body = { ...toServerBody(link), map_item_ids: mapItemIds.map(Number) };
        return readAnswer(SiteMapLink, await apiClient.post(`${root}/links`, body, attempt));
      },
    }),
    renewLink: useWrite({
      ...afterLinks,
      write: (link: SiteMapLink, attempt) => apiClient.post(`${root}/links/${link.id}/renew`, based(link), attempt),
    }),
    stopLink: useWrite({
      ...afterLinks,
      confirm: { title: t("stopTitle"), message: t("stopBody"), confirmLabel: t("stop"), tone: "danger" },
      // Unlike renewing, this asks for confirmation first, through the `confirm` setting above.
      write: (link: SiteMapLink, attempt) => apiClient.post(`${root}/links/${link.id}/stop`, based(link), attempt),
    }),
    approveMove: useWrite({
      ...afterPlacing,
      // The pitch given is the caller's choice and is sent with the answer. An empty note goes out
      // as null, so "no note" has one form on the server's side.
      write: ({ move, mapItemId, note, notify }: Answer & { mapItemId: string }, attempt) => {
        const body = { map_item_id: toServerId(mapItemId), note: note || null, notify, ...based(move) };
        return apiClient.post(`${root}/moves/${move.id}/approve`, body, attempt);
      },
    }),
    declineMove: useWrite({
      failure,
      refreshes: { path: root },
      // No pitch changes hands, so the map and the traders are left alone. The refresh of the root
      // takes in the list of requests below it.
      write: ({ move, note, notify }: Answer, attempt) =>
        apiClient.post(`${root}/moves/${move.id}/decline`, { note: note || null, notify, ...based(move) }, attempt),
    }),
  };
}
