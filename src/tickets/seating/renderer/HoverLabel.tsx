/*
 * Draws the small popup that describes one seat, table or standing area of the map. It finds the
 * ticket types of the item's tier among the relations, then shows one of two layouts: the PPP one,
 * with the group and table read out of the ticket type names, or the usual one with price, status,
 * section, row and seat. The position is a point on the canvas, and the box is placed above or
 * below it and pushed sideways to fit. With `onReserve` it also carries a button and takes pointer
 * input.
 */
import { Armchair, Users, Utensils } from "lucide-react";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { comma } from "@/kit/values/sentences";
import type { MapItem } from "./map-item";
import { colorOfStatus, MESSAGES, SEAT_GROUP_TYPES, type Point, type TierRelation } from "./seat-map-data";

interface HoverLabelProps {
  item: Pick<MapItem, "facts" | "status">;
  position: Point;
  relations: readonly TierRelation[];
  tierPrices: Record<string, string>;
  isPPP?: boolean;
  isTableMap?: boolean;
  /** Shows the button. */
  onReserve?: () => void;
}

/** "[Booths] Booth 4" is the table " Booth 4" of the group "Booths". */
function splitTableName(name = "") {
  // Splitting "[Booths] Booth 4" at the brackets gives "", "Booths" and " Booth 4"; the first part
  // is skipped. A name without brackets stays in that first part, so group and table are both
  // empty.
  const [, group = "", table = ""] = name.split(/[[\]]/);
  return { group, table };
}

/**
 * The view box has the same size as the element, so one unit in the paths is one pixel. The height
 * is 30 for each icon, and only the width varies.
 */
const drawn = (width: number, shapes: ReactNode) => (
  <svg aria-hidden className="seatLabelIcon" width={width} height={30} viewBox={`0 0 ${width} 30`}>
    {shapes}
  </svg>
);
/**
 * One element serves two groups below, which works because React elements are never changed after
 * they are made.
 */
const longTable = drawn(
  40,
  <>
    <path d="M4 3h32v4H4zM4 23h32v4H4z" fill="#fafafa" />
    <path d="M2 10h36v10H2z" fill="#fff" />
  </>,
);
/**
 * The keys must equal the bracketed part of the ticket type names, letter for letter. A group that
 * isn't listed gets an empty span in the icon's place.
 */
const GROUP_ICONS: Record<string, ReactNode> = {
  Booths: drawn(
    40,
    <>
      <path d="M5 26V19a15 15 0 0 1 30 0v7" fill="none" stroke="#c0c2c4" strokeWidth={5} />
      <circle cx={20} cy={19} r={7} fill="#fafafa" />
    </>,
  ),
  "Mesas | Tables": drawn(30, <path d="M15 3l12 12-12 12L3 15z" fill="#9bb4c0" />),
  "Playa | Beach": longTable,
  Sala: longTable,
  "Pista | Dance Floor": drawn(30, <path d="M4 4h22v22H4z" fill="#f2f2f3" />),
  "Ocean Front Tables": drawn(30, <path d="M9 9h12v12H9z" fill="#9bb4c0" />),
};

const Row = ({ children }: { children: ReactNode }) => <div className="seatLabelRow tw:flex tw:gap-4">{children}</div>;

const Item = ({ title, className, children }: { title: string; className?: string; children: ReactNode }) => (
  <div className={cn("seatLabelItem tw:flex-auto", className)}>
    <div className="seatLabelItemTitle tw:text-xs tw:text-ink-soft">{title}</div>
    <div className="seatLabelItemText tw:font-medium">{children}</div>
  </div>
);

/** Says what is under the pointer. It opens away from the nearer edges of the canvas, which it never leaves. */
export function HoverLabel(props: HoverLabelProps & { canvasWidth: number }) {
  const { item, position, relations, tierPrices, isTableMap, onReserve, canvasWidth } = props;
  const { t } = useTranslation("events", { keyPrefix: "seatMap.label" });
  // The status messages are looked up without the "seatMap.label" prefix, so they need a
  // translator of their own.
  const { t: translate } = useTranslation("events");
  const { sgType, tierId, sectionLabel, rowLabel, label } = item.facts;
  const isStanding = sgType === SEAT_GROUP_TYPES.STANDING;
  // Standing areas use the usual layout even on a PPP map.
  const isPPP = props.isPPP && !isStanding;
  // The relation's id is turned into a string because the comparison with `tierId` is strict.
  // Several ticket types can share a tier, so there may be more than one match, or none.
  const own = relations.filter((relation) => String(relation.ticket_type_tier_id) === tierId);
  const tierNames = own.map((relation) => relation.ticket_type_name).join(comma());
  // The heading takes its group from the first ticket type alone, while the table names and prices
  // get a line for each.
  const { group } = splitTableName(own[0]?.ticket_type_name);
  // Standing is tested first, so a standing area on a table map is still titled as a section.
  const [Mark, title] = isStanding
    ? [Users, t("sectionTitle")]
    : isTableMap
      ? [Utensils, t("tableTitle")]
      : [Armchair, t("seatTitle")];
  // On a PPP map each part carries two class names, such as "seatLabelRect seatLabelRect-ppp", so
  // that styles can build on the usual ones.
  const styled = (name: string) => cn(name, isPPP && `${name}-ppp`);
  const lines = (textOf: (relation: TierRelation) => string | undefined) =>
    own.map((relation) => <div key={relation.ticket_type_id}>{textOf(relation)}</div>);
  // Close to the top there is no room above the point, so the popup opens downwards.
  const isBelow = position.y < 190;
  // The box is 224 px wide at the default root font size, so a centre 116 px from the edge leaves
  // 4 px beside it. On an 800 px canvas, x = 40 gives a shift of 76, x = 790 gives -106 and x =
  // 400 gives 0.
  const shift = Math.min(Math.max(position.x, 116), canvasWidth - 116) - position.x;

  // The outer element is centred on the point and lets the pointer through to the canvas, unless
  // there is a button to press. Only the box inside gets the shift, so the triangle goes on
  // marking the exact point. When the popup opens downwards, the reversed column puts the triangle
  // on top.
  return (
    <div
      className={cn(
        "seatLabelContainer tw:pointer-events-none tw:absolute tw:z-10 tw:flex tw:w-56 tw:-translate-x-1/2 tw:items-center",
        isBelow ? "tw:flex-col-reverse tw:pt-3" : "tw:-translate-y-full tw:flex-col tw:pb-3",
        onReserve && "tw:*:pointer-events-auto",
      )}
      style={{ top: position.y, left: position.x }}
    >
      <div
        className={cn(
          styled("seatLabelRect"),
          "tw:w-full tw:overflow-hidden tw:rounded-control tw:border tw:border-ink tw:bg-surface tw:text-sm tw:text-ink",
        )}
        style={{ translate: shift }}
      >
        <div
          className={cn(
            styled("seatLabelHeader"),
            "tw:flex tw:items-center tw:gap-2 tw:bg-ink tw:px-3 tw:py-1.5 tw:font-medium tw:text-white",
          )}
        >
          {isPPP ? (
            (GROUP_ICONS[group] ?? <span className="seatLabelIcon tw:px-[5px]" />)
          ) : (
            <Mark aria-hidden className="seatLabelIcon" size={16} />
          )}
          {isPPP ? group.toUpperCase() : title}
        </div>
        <div
          className={cn(styled("seatLabelContent"), onReserve && "seatLabelContent-large", "tw:grid tw:gap-2 tw:p-3")}
        >
          {isPPP ? (
            <Row>
              <Item title={t("table").toUpperCase()}>
                {lines((relation) => splitTableName(relation.ticket_type_name).table.toUpperCase())}
              </Item>
              <Item title={t("price").toUpperCase()}>{lines(() => tierPrices[tierId])}</Item>
            </Row>
          ) : (
            <>
              <Row>
                {tierPrices[tierId] && <Item title={t("price")}>{tierPrices[tierId]}</Item>}
                <Item title={t("status")}>
                  <span style={{ color: `color-mix(in srgb, ${colorOfStatus(item.status)} 55%, black)` }}>
                    {translate(MESSAGES[item.status])}
                  </span>
                </Item>
              </Row>
              <Row>
                <Item title={isTableMap && !isStanding ? t("table") : t("section")} className="flex2">
                  {isStanding && tierNames ? `${sectionLabel} (${tierNames})` : sectionLabel}
                </Item>
                {!isStanding && !isTableMap && rowLabel && <Item title={t("row")}>{rowLabel}</Item>}
                {!isStanding && <Item title={t("seat")}>{label}</Item>}
              </Row>
            </>
          )}
          {onReserve && (
            <Row>
              <button
                type="button"
                className="seatLabelButton tw:h-11 tw:w-full tw:rounded-control tw:bg-accent tw:font-medium tw:text-on-accent"
                onClick={onReserve}
              >
                {t("reserve")}
              </button>
            </Row>
          )}
        </div>
      </div>
      <div
        className={cn(
          styled("seatLabelTriangle"),
          "tw:border-x-8 tw:border-x-transparent",
          isBelow ? "tw:border-b-8 tw:border-b-ink" : "tw:border-t-8 tw:border-t-ink",
        )}
      />
    </div>
  );
}
