/*
 * Draws the plan with its places and lays marks over them: a solid outline for what the check
 * found, a dashed one with the trader's name for a proposed pitch. The two maps passed in are
 * keyed by place id, and mark looks each place up in both. SitePlanCheckKey explains the outlines
 * from the same colour constants, so a changed colour shows in both. The overlay takes no pointer
 * events, so taps still reach the places beneath.
 */
import { useTranslation } from "react-i18next";
import { toPlanUnits } from "../map-geometry";
import type { SiteMapData, SiteMapItem } from "../site-map";
import { SitePlanCanvas } from "../SitePlanCanvas";
import { canvasHeightOf } from "../canvas-height";
import type { SitePlanFinding } from "./site-plan";

const BLOCKER = "#ef4444";
const WARNING = "#f59e0b";
const PROPOSED = "#b8a4ff";
/**
 * In pixels of the screen; mark multiplies them by pixelSize, so with 0.5 the pattern is "3 2" in
 * plan units.
 */
const DASHES = [6, 4];

interface SitePlanCheckMapProps {
  data: SiteMapData;
  /** The places that the check is about, by id. */
  outlined: ReadonlyMap<string, SitePlanFinding["severity"]>;
  /** The names of the traders in Orin's plan, by the pitch. */
  proposed: ReadonlyMap<string, string>;
  onSelect?: (placeId: string) => void;
}

/** The pitches, with what the check finds and where Orin would put traders. */
export function SitePlanCheckMap({ data, outlined, proposed, onSelect }: SitePlanCheckMapProps) {
  const { t } = useTranslation("eventSitePlan", { keyPrefix: "map" });
  const { plan, baseMap } = data.map;
  if (!plan) return null;

  // Gives the outline of one place, or null if it has no points or appears in neither map. A
  // single point gets a circle of 12 pixels, more points a polygon.
  function mark(place: SiteMapItem, pixelSize: number) {
    const trader = proposed.get(place.id);
    const severity = outlined.get(place.id);
    const points = place.points.map((point) => toPlanUnits(point, plan!));
    const [first] = points;
    if (!first || (trader === undefined && !severity)) return null;
    // A proposed trader goes before a finding: a place in both maps gets the dashed outline, and
    // its severity doesn't show. Tests are against undefined, so an empty name still counts as a
    // proposal, though without text.
    const look = {
      stroke: trader === undefined ? (severity === "blocker" ? BLOCKER : WARNING) : PROPOSED,
      strokeWidth: 3 * pixelSize,
      strokeDasharray: trader === undefined ? undefined : DASHES.map((length) => length * pixelSize).join(" "),
      fill: trader === undefined ? "none" : "rgba(184,164,255,0.18)",
    };
    // The mean of the corners, first for x and then for y: [0, 0], [40, 0], [40, 20] and [0, 20]
    // give [20, 10]. The name is set 14 pixels above it.
    const [x, y] = [0, 1].map((axis) => points.reduce((all, point) => all + point[axis]!, 0) / points.length);
    return (
      <g key={place.id}>
        {points.length > 1 ? (
          <polygon points={points.join(" ")} {...look} />
        ) : (
          <circle cx={first[0]} cy={first[1]} r={12 * pixelSize} {...look} />
        )}
        {trader && (
          <text
            x={x}
            y={y! - 14 * pixelSize}
            fontSize={12 * pixelSize}
            fontWeight={600}
            textAnchor="middle"
            fill="#ffffff"
            stroke="#0b0a15"
            strokeWidth={3 * pixelSize}
            strokeLinejoin="round"
            paintOrder="stroke"
          >
            {trader}
          </text>
        )}
      </g>
    );
  }

  return (
    <SitePlanCanvas
      {...plan}
      items={data.items}
      baseMap={baseMap}
      ariaLabel={t("label")}
      zoomInLabel={t("zoomIn")}
      zoomOutLabel={t("zoomOut")}
      resetViewLabel={t("fit")}
      canvasHeight={canvasHeightOf(plan, { screen: 60, most: 560, least: 300 })}
      onItemTap={onSelect}
      // They would stand in the way of the traders' names.
      showLabels={!proposed.size}
      overlay={({ pixelSize }) => <g pointerEvents="none">{data.items.map((place) => mark(place, pixelSize))}</g>}
    />
  );
}

/** What the outlines of the map mean. */
export function SitePlanCheckKey({ hasPlan }: { hasPlan: boolean }) {
  const { t } = useTranslation("eventSitePlan", { keyPrefix: "map" });
  // The entry for proposals appears when there is a plan to show. Its dashes are shorter than on
  // the map, to fit a swatch 16 wide.
  const entries = [
    { colour: BLOCKER, label: t("keyBlocker") },
    { colour: WARNING, label: t("keyWarning") },
    ...(hasPlan ? [{ colour: PROPOSED, label: t("keyProposed"), dashes: "4 2" }] : []),
  ];
  return (
    <ul className="tw:flex tw:flex-wrap tw:gap-x-5 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      {entries.map(({ colour, label, dashes }) => (
        <li key={label} className="tw:flex tw:items-center tw:gap-2">
          <svg aria-hidden width={18} height={12}>
            <rect
              x={1}
              y={1}
              width={16}
              height={10}
              fill="none"
              stroke={colour}
              strokeWidth={2}
              strokeDasharray={dashes}
            />
          </svg>
          {label}
        </li>
      ))}
    </ul>
  );
}
