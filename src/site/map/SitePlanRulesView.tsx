/*
 * Loads the check, the plan and the rules of an event and lays them out as a map with the check on
 * one side, and the plan and rules panels on the other. The map is fed from two of the queries:
 * findings become outlines, and the proposal's placements become names on pitches. Which traders
 * are left out of the plan is the only state held here; the plan panel changes it and the map
 * follows.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { LoadState } from "@/kit/status/LoadState";
import { partAreas } from "../pitches";
import type { SiteMapData } from "../site-map";
import { PitchPlanPanel } from "./PitchPlanPanel";
import { RulesPanel } from "./RulesPanel";
import { sitePlanQueries, type SitePlanFinding } from "./site-plan";
import { useSitePlanContext } from "./site-plan-texts";
import { SitePlanCheckKey, SitePlanCheckMap } from "./SitePlanCheckMap";
import { SitePlanCheckPanel } from "./SitePlanCheckPanel";

interface SitePlanRulesViewProps {
  eventId: string;
  data: SiteMapData;
  canEdit: boolean;
}

/**
 * One shared empty set, so its identity stays the same from render to render.
 */
const NOBODY: ReadonlySet<string> = new Set();

/** Where traders may stand, what is wrong with where they do, and Orin's plan for the others. */
export function SitePlanRulesView({ eventId, data, canEdit }: SitePlanRulesViewProps) {
  const queries = sitePlanQueries(eventId);
  const [check, plan, rules] = [useQuery(queries.check), useQuery(queries.plan), useQuery(queries.rules)];
  // Names come from both answers, and the plan's win where an id is in both. Spreading an answer
  // that hasn't arrived adds nothing.
  const context = useSitePlanContext(data, { ...check.data?.traders, ...plan.data?.traders });

  const { proposal, traders = {} } = plan.data ?? {};
  // Changes with the version too: version 2 of proposal 7 gives "7:2", version 3 gives "7:3".
  const proposalKey = proposal && `${proposal.id}:${proposal.version}`;
  const [left, setLeft] = useState({ of: proposalKey, traders: NOBODY });
  // The choice counts only for the proposal it was made for. Once another id or version arrives,
  // the keys differ and nobody is left out, in that same render and without an effect to reset the
  // state.
  const leftOut = left.of === proposalKey ? left.traders : NOBODY;
  // A failed proposal puts nothing on the map, whatever its payload holds.
  const placements = proposal?.status === "failed" ? [] : (proposal?.payload.placements ?? []);
  // From a place's id to the name of the trader proposed for it. A trader without a known name
  // still gets an entry, with an empty text, so `proposed.size` counts the placement.
  const proposed = new Map(
    placements.flatMap(({ mapItemId, salesVendorId }) =>
      leftOut.has(salesVendorId) ? [] : [[mapItemId, traders[salesVendorId] ?? ""] as const],
    ),
  );

  // A place can occur in several findings, and a blocker outranks the rest whatever the order:
  // warning then blocker ends as blocker, and blocker then warning stays one.
  const outlined = new Map<string, SitePlanFinding["severity"]>();
  for (const { mapItemIds, severity } of check.data?.findings ?? [])
    for (const id of mapItemIds) if (outlined.get(id) !== "blocker") outlined.set(id, severity);

  const { zones } = useMemo(() => partAreas(data.items), [data.items]);

  return (
    <div className="tw:@container">
      <div className="tw:grid tw:items-start tw:gap-5 tw:@4xl:grid-cols-[minmax(0,1fr)_400px]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <SitePlanCheckMap data={data} outlined={outlined} proposed={proposed} />
          {data.map.plan && <SitePlanCheckKey hasPlan={proposed.size > 0} />}
          <LoadState of={check}>{(found) => <SitePlanCheckPanel check={found} context={context} />}</LoadState>
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <LoadState of={{ ...plan, data: plan.data === undefined ? undefined : { plan: plan.data } }}>
            {(known) => (
              <PitchPlanPanel
                {...{ eventId, zones, context, canEdit, leftOut }}
                plan={known.plan}
                check={check.data}
                rules={rules.data ?? []}
                onLeaveOut={(next) => setLeft({ of: proposalKey, traders: next })}
              />
            )}
          </LoadState>
          <LoadState of={rules}>
            {(known) => <RulesPanel {...{ eventId, data, context, canEdit }} rules={known} />}
          </LoadState>
        </div>
      </div>
    </div>
  );
}
