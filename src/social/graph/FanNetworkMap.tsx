/*
 * Draws an account's fans as circles joined by lines, and beside them lists the same fans with
 * their ties in words. `FanNetworkMap` loads the network once and owns the chosen fan, so that a
 * click in the drawing or in the list changes both. For the drawing, places come from
 * `forceLayout`, are pulled apart by `spreadOut`, and then decide which names fit and how large
 * the view must be. The list can also open a fan's story, which is held apart from the choice.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { forceLayout, LAYOUT_AREA } from "@/kit/charts/force-layout";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FanStoryDrawer } from "../fans/later-story";
import { fanNetworkQuery, LABEL_DROP, labelledFans, nodeLabel, nodeRadius, spreadOut } from "./fan-graph";
import type { FanNetwork, FanTie, GraphFan } from "./fan-graph";
import { TierBadge } from "./Influencers";

/** Who is connected to whom, as a drawing, and as a list that says the same. */
export function FanNetworkMap({ brandId, accountId }: { brandId: string; accountId: number }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "map" });
  const network = useQuery(fanNetworkQuery(brandId, accountId));
  const [chosenId, setChosenId] = useState<number>();
  const [story, setStory] = useState<GraphFan>();
  // Choosing the chosen fan again clears the choice: with 7 chosen, a second click on 7 gives
  // undefined, and the drawing returns to showing all ties at full strength.
  const choose = (id: number) => setChosenId(id === chosenId ? undefined : id);
  return (
    <LoadState
      of={network}
      failedTitle={t("loadFailed")}
      isEmpty={({ nodes }) => !nodes.length}
      empty={<EmptyState iconName="users" title={t("empty")} />}
    >
      {(found) => (
        <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-[minmax(0,1fr)_320px]">
          <Card>
            <NetworkDrawing network={found} chosenId={chosenId} onChoose={choose} />
            <Legend />
          </Card>
          <Card title={t("fans")} subtitle={t("fansHint")}>
            <TieList network={found} chosenId={chosenId} onChoose={choose} onOpenStory={setStory} />
          </Card>
          {story && (
            <FanStoryDrawer
              brandId={brandId}
              fan={{ ...story, socialUserId: story.id }}
              onClose={() => setStory(undefined)}
            />
          )}
        </div>
      )}
    </LoadState>
  );
}

/**
 * Shared by the drawing and the legend, so a line and its explanation can't drift apart. The
 * `Record` type makes a new reason fail to compile until it has a look here.
 */
const TIE_LOOKS: Record<FanTie["reason"], string> = {
  tagged: "tw:stroke-danger",
  co_commented: "tw:stroke-positive tw:[stroke-dasharray:4_3]",
  unknown: "tw:stroke-ink-faint",
};

/** The part of the plane that is drawn, with room for the names at its edges. */
function areaOf(places: { x: number; y: number }[]): string {
  // Finds start and length along one axis. The area never gets smaller than the layout's own, but
  // grows with circles that `spreadOut` pushed over its edge. With a length of 600, a margin of 40
  // and places from -10 to 650, it starts at -50 and is 650 + 40 + 50 = 740 long.
  const side = (axis: "x" | "y", length: number, margin: number) => {
    const at = places.map((place) => place[axis]);
    const start = Math.min(0, ...at) - margin;
    return [start, Math.max(length, ...at) + margin - start];
  };
  const [x, width] = side("x", LAYOUT_AREA.width, 40);
  const [y, height] = side("y", LAYOUT_AREA.height, 20);
  // The order that `viewBox` prescribes: left, top, width, height.
  return [x, y, width, height].join(" ");
}

/**
 * With no fan chosen the id is undefined, which equals neither end, so no tie matches.
 */
const isTieOf = (id: number | undefined, { source, target }: FanTie) => source === id || target === id;

interface NetworkProps {
  network: FanNetwork;
  chosenId: number | undefined;
  onChoose: (id: number) => void;
}

/**
 * SVG paints in document order: ties first, circles over their ends, names on top. The drawing is
 * hidden from screen readers and its circles can't be reached by keyboard; `TieList` offers the
 * same choice through buttons.
 */
function NetworkDrawing({ network: { nodes, edges }, chosenId, onChoose }: NetworkProps) {
  // Laid out again only when the network changes. Without the memo, each click on a fan would run
  // the layout and the 30 rounds of `spreadOut` once more.
  const places = useMemo(() => {
    const ties = edges.map((tie) => ({ ...tie, weight: tie.strength }));
    const ids = nodes.map(({ id }) => id);
    return spreadOut(nodes, forceLayout(ids, ties));
  }, [nodes, edges]);
  // Both ends of every tie of the chosen fan, hence the fan too if it has any. Empty while nobody
  // is chosen.
  const nearby = new Set(
    edges.filter((tie) => isTieOf(chosenId, tie)).flatMap(({ source, target }) => [source, target]),
  );
  const named = useMemo(() => labelledFans(nodes, places), [nodes, places]);
  // Nobody fades without a choice. With one, the chosen fan and its direct neighbours stay clear;
  // `id !== chosenId` is needed for a chosen fan without ties, who isn't in `nearby`.
  const isFaded = (id: number) => chosenId !== undefined && id !== chosenId && !nearby.has(id);
  return (
    <div className="tw:overflow-x-auto">
      <svg aria-hidden viewBox={areaOf([...places.values()])} className="tw:block tw:w-full tw:min-w-[600px]">
        {edges.map((tie) => {
          // `places` holds only the fans in `nodes`. A tie to anyone else lacks an end and isn't
          // drawn.
          const [from, to] = [places.get(tie.source), places.get(tie.target)];
          const isShown = chosenId === undefined || isTieOf(chosenId, tie);
          return (
            from &&
            to && (
              <line
                key={`${tie.source} ${tie.target}`}
                x1={from.x}
                y1={from.y}
                x2={to.x}
                y2={to.y}
                className={cn(TIE_LOOKS[tie.reason], !isShown && "tw:opacity-10")}
              />
            )
          );
        })}
        {nodes.map((fan) => {
          // `spreadOut` returns a place for each fan it was given, and it was given these same
          // nodes.
          const { x, y } = places.get(fan.id)!;
          return (
            <g
              key={fan.id}
              transform={`translate(${x} ${y})`}
              onClick={() => onChoose(fan.id)}
              className={cn("tw:cursor-pointer tw:transition-opacity", isFaded(fan.id) && "tw:opacity-20")}
            >
              <title>{nodeLabel(fan)}</title>
              <circle
                r={nodeRadius(fan)}
                className={cn(
                  "tw:stroke-surface tw:stroke-2",
                  fan.id === chosenId ? "tw:fill-accent-strong" : "tw:fill-accent",
                )}
              />
            </g>
          );
        })}
        {nodes
          .filter(({ id }) => (chosenId === undefined ? named.has(id) : id === chosenId))
          .map((fan) => {
            // The name's height must be reckoned as in `labelledFans`, which tested for room at
            // exactly this spot. A chosen fan is named even where that test found no room, since
            // all other names are gone then.
            const { x, y } = places.get(fan.id)!;
            return (
              <text
                key={fan.id}
                x={x}
                y={y + nodeRadius(fan) + LABEL_DROP}
                textAnchor="middle"
                className="tw:pointer-events-none tw:fill-ink-soft tw:stroke-surface tw:stroke-3 tw:text-2xs tw:[paint-order:stroke]"
              >
                {nodeLabel(fan)}
              </text>
            );
          })}
      </svg>
    </div>
  );
}

/**
 * Leaves out "unknown": such ties are drawn in their faint colour but have no entry here.
 */
function Legend() {
  const { t } = useTranslation("socialGraph", { keyPrefix: "map.reasons" });
  return (
    <ul className="tw:mt-3 tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      {(["tagged", "co_commented"] as const).map((reason) => (
        <li key={reason} className="tw:flex tw:items-center tw:gap-2">
          <svg aria-hidden width="24" height="2">
            <line x2="24" y1="1" y2="1" className={cn("tw:stroke-2", TIE_LOOKS[reason])} />
          </svg>
          {t(reason)}
        </li>
      ))}
    </ul>
  );
}

function TieList({
  network,
  chosenId,
  onChoose,
  onOpenStory,
}: NetworkProps & { onOpenStory: (fan: GraphFan) => void }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "map" });
  const { t: storyText } = useTranslation("socialFanStory");
  const { nodes, edges } = network;
  const byId = new Map(nodes.map((fan) => [fan.id, fan]));
  const tiesOf = (id: number) => edges.filter((tie) => isTieOf(id, tie));
  // Most ties first. The sort is stable, so fans with equally many keep the order of the answer:
  // counts of 1, 3 and 1 become 3, 1, 1 with the first fan still ahead of the third. A tie counts
  // for both of its ends.
  const listed = nodes.map((fan) => ({ fan, ties: tiesOf(fan.id) })).toSorted((a, b) => b.ties.length - a.ties.length);
  return (
    <ul className="tw:max-h-[520px] tw:divide-y tw:divide-line tw:overflow-y-auto">
      {listed.map(({ fan, ties }) => {
        // There is a single `chosenId`, so opening one fan closes the one before.
        const isOpen = fan.id === chosenId;
        return (
          <li key={fan.id}>
            <button
              type="button"
              aria-expanded={isOpen}
              onClick={() => onChoose(fan.id)}
              className="tw:flex tw:w-full tw:items-center tw:justify-between tw:gap-2 tw:px-1 tw:py-2 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover"
            >
              <span className="tw:truncate tw:font-medium">{nodeLabel(fan)}</span>
              <span className="tw:shrink-0 tw:text-sm tw:text-ink-soft">{t("ties", { count: ties.length })}</span>
            </button>
            {isOpen && (
              <div className="tw:flex tw:flex-col tw:items-start tw:gap-2 tw:px-1 tw:pb-3 tw:text-sm">
                {fan.tier && <TierBadge tier={fan.tier} />}
                <ul className="tw:text-ink-soft">
                  {ties.map((tie) => {
                    // The end that isn't this fan. A tie is stored once, and the fan may be its
                    // source or its target. An end that isn't among the nodes has no name to show
                    // and gives no line.
                    const other = byId.get(tie.source === fan.id ? tie.target : tie.source);
                    return other && <li key={other.id}>{t(`with.${tie.reason}`, { name: nodeLabel(other) })}</li>;
                  })}
                </ul>
                <Button variant="tertiary" size="sm" onClick={() => onOpenStory(fan)}>
                  {storyText("view")}
                </Button>
              </div>
            )}
          </li>
        );
      })}
    </ul>
  );
}
