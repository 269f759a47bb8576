// What a seat map is made of, and the words that all seating screens share. Map units grow right and down.

export const SEAT_STATUSES = {
  AVAILABLE: "available",
  BOOKED: "booked",
  BLOCKED: "blocked",
  HOLD: "hold",
  PREDEFINED: "predefined",
  RESERVED: "reserved",
} as const;
export type SeatStatus = (typeof SEAT_STATUSES)[keyof typeof SEAT_STATUSES];

/** By seat id. The places of a standing area or a block have ids too. */
export type SeatStatusMap = Record<string, SeatStatus>;

export const SEAT_TYPES = { CHAIR: "chair", WHEELCHAIR: "wheelchair" } as const;
export const SEAT_GROUP_TYPES = { SEATED: "seated", STANDING: "standing", BLOCK: "block" } as const;

export const COLORS = {
  AVAILABLE: "#5fc49b",
  BOOKED: "#cbc7bd",
  BLOCKED: "#bf2c2c",
  HOLD: "#e0b52b",
  PREDEFINED: "#9b7fe8",
  RESERVED: "#e0792b",
  SELECTED: "#2b50d6",
  DARK_GREY: "#555a65",
  SELECTED_BLOCK_BORDER: "#1f3eb0",
  STAGE: "#efede8",
  STAGE_BORDER: "#8b8c90",
} as const;

export const TIER_COLORS = ["#2b50d6", "#e0792b", "#1b9a7d", "#c13f73", "#7b5bd6", "#b58a00", "#3b9fd1", "#7a8391"];

export const colorOfStatus = (status: SeatStatus): string =>
  COLORS[status.toUpperCase() as keyof typeof SEAT_STATUSES] ?? COLORS.BOOKED;

/** The keys of the statuses' names. */
export const MESSAGES: Record<SeatStatus, string> = {
  available: "events:seatMap.statuses.available",
  booked: "events:seatMap.statuses.booked",
  blocked: "events:seatMap.statuses.blocked",
  hold: "events:seatMap.statuses.hold",
  predefined: "events:seatMap.statuses.predefined",
  reserved: "events:seatMap.statuses.reserved",
};

/** The most seats in one selection. */
export const SELECT_LIMIT = 500;

type Id = string | number;

export interface Point {
  x: number;
  y: number;
}
export interface Box extends Point {
  width: number;
  height: number;
}

export interface MapSeat {
  id: string;
  cx: number;
  cy: number;
  type?: string;
  /** With both, the seat is a rectangle. */
  width?: number;
  height?: number;
  /** Makes it a table that only stands among the seats. */
  table_shape?: "rect" | "circle";
  size?: number;
}

export interface MapObject extends Point {
  id: Id;
  type: string;
  deleted: number;
  width?: number;
  height?: number;
  rotation?: number;
  /** The rows. */
  children?: { children?: MapSeat[] }[];
  badges?: (Box & { text: string; size?: number; rotation?: number })[];
  /** The picture of a "with_svg" object, as markup. */
  svg?: string;

  renderOrder?: number;
  bg_color?: string;
  border_color?: string;
  stencil?: string;
  label?: string;
  label_x?: number | null;
  label_y?: number | null;
  label_size?: number;
  label_rotation?: number;
  seatingType?: string;
  isExternalLink?: boolean;

  standingAreaShape?: "ring" | "rect" | "oval" | "multiple_rects";
  inner_width?: number;
  inner_height?: number;
  rect_type?: string;
  rects?: Box[];
  labelPositions?: (Point & { rotation?: number })[];
  hideSectionLabel?: boolean;
  size?: number;
}

export interface SeatGroup {
  id: Id;
  label: string;
  /** Of a standing area. */
  tier?: Id;
  /** The rows. */
  groups?: { label: string; units: { tier: Id; label: string; external_link?: string }[] }[];
}

export interface MapOptions {
  range_x: number;
  range_y: number;
  center_x: number;
  center_y: number;
  seat_circle_radius: number;
  minZoomDistance: number;
  backgroundColor: string;
}

export interface SeatMapData {
  seatmap: MapObject[];
  seatGroups?: SeatGroup[];
  /** A map that has these draws its sections as blocks. */
  blocks?: Record<string, { edges: Record<"topLeft" | "topRight" | "bottomRight" | "bottomLeft", Point> }>;
  options?: Partial<MapOptions>;
  svgData?: { bgColor?: string; reservation_color?: string; booked_color?: string };
  meta?: { name?: string; isPPP?: boolean };
}

export interface TierRelation {
  ticket_type_tier_id: string;
  ticket_type_id: string;
  ticket_type_name: string;
}

export const groupIdOf = (seatId: string): string => seatId.split("-", 1)[0]!;

export type StatusCounts = Partial<Record<SeatStatus, number>>;

export function countStatuses(statuses: SeatStatusMap): StatusCounts {
  const counts: StatusCounts = {};
  for (const status of Object.values(statuses)) counts[status] = (counts[status] ?? 0) + 1;
  return counts;
}

export const isSvgMap = ({ svgData }: SeatMapData): boolean => Object.keys(svgData ?? {}).length > 0;

export type StatusColors = Partial<Record<SeatStatus, string>>;

/** Where a map's style has other colours than the usual ones. */
export function ownColorsOf(data: SeatMapData): StatusColors {
  if (!data.meta?.isPPP) return isSvgMap(data) ? { available: "#fff" } : {};
  return { available: "#9bb4c0", reserved: data.svgData?.reservation_color, booked: data.svgData?.booked_color };
}

export const isBlockMap = ({ blocks }: SeatMapData): boolean => Object.keys(blocks ?? {}).length > 0;

export const hasWheelchairSeats = ({ seatmap }: SeatMapData): boolean =>
  seatmap.some(
    ({ type, deleted, children }) =>
      type === "section" &&
      deleted === 0 &&
      children?.some((row) => row.children?.some((seat) => seat.type === SEAT_TYPES.WHEELCHAIR)),
  );

/** Where one person sits or stands. */
export interface Place {
  id: string;
  groupId: string;
  tierId: string;
  /** As a ticket says it: "Stalls C12". */
  name: string;
  isWheelchair?: boolean;
}

/** All places of a map, row by row. A standing area has as many as there are statuses under its id. */
export function placesOf({ seatmap, seatGroups = [] }: SeatMapData, statusKeys: string[]): Place[] {
  return seatmap.flatMap(({ id, type, deleted, children = [] }) => {
    const groupId = String(id);
    const group = seatGroups.find((each) => String(each.id) === groupId);
    if (deleted !== 0 || !group) return [];
    const place = (seatId: string, tier: Id | undefined, label: string): Place => {
      return { id: seatId, groupId, tierId: String(tier), name: `${group.label} ${label}` };
    };
    if (type === "standing")
      return statusKeys
        .filter((key) => groupIdOf(key) === groupId)
        .map((key, at) => place(key, group.tier, `${at + 1}`));
    return children.flatMap((row, rowIndex) => {
      const { label = "", units = [] } = group.groups?.[rowIndex] ?? {};
      return (row.children ?? []).flatMap((seat, at) =>
        units[at] && !seat.table_shape
          ? {
              ...place(seat.id, units[at].tier, label + units[at].label),
              isWheelchair: seat.type === SEAT_TYPES.WHEELCHAIR,
            }
          : [],
      );
    });
  });
}
