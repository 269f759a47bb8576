import { Line, Mesh, type Object3D } from "three";
import { MapItem, type ItemFacts } from "./map-item";
import type { Pen } from "./pen";
import { COLORS, groupIdOf, SEAT_GROUP_TYPES, SEAT_STATUSES, TIER_COLORS } from "./seat-map-data";
import type { SeatStatusMap, StatusColors } from "./seat-map-data";

export interface DrawingMode {
  /** Colours by tier instead of by status. */
  enableTicketTypeAssign?: boolean;
  selectedTierId?: string;
}

const { AVAILABLE, BLOCKED, BOOKED } = SEAT_STATUSES;

/** What is on one drawn map, and the changes that reach it in place. */
export class Drawing {
  readonly seats = new Map<string, MapItem>();
  /** Standing areas and blocks, by their groups' ids. */
  readonly areas = new Map<string, MapItem>();
  readonly tierColors: Record<string, string> = {};
  /** The meshes that answer the pointer, each with its item, or with one for each of its instances. */
  readonly targets = new Map<Object3D, MapItem[]>();

  constructor(
    readonly pen: Pen,
    private readonly mode: DrawingMode,
    private readonly ownColors: StatusColors,
  ) {}

  register(facts: ItemFacts, paint: ConstructorParameters<typeof MapItem>[1]): MapItem {
    const { enableTicketTypeAssign, selectedTierId } = this.mode;
    const { tierColors } = this;
    if (facts.tierId) tierColors[facts.tierId] ??= TIER_COLORS[Object.keys(tierColors).length % TIER_COLORS.length]!;
    const color = facts.color ?? (enableTicketTypeAssign ? tierColors[facts.tierId] : undefined);
    const isDimmed = !!selectedTierId && !facts.objectType && String(selectedTierId) !== facts.tierId;
    const item = new MapItem({ ...facts, color, isDimmed }, paint, this.ownColors);
    (item.isSeat ? this.seats : this.areas).set(facts.id, item);
    return item;
  }

  /** Registers an item whose fills and outlines are all the parts of this shape, but for those marked `isFixed`. */
  registerShape(facts: ItemFacts, shape: Object3D): void {
    const item = this.register(facts, (color, opacity, isSelected) =>
      shape.traverse((part) => {
        if (part.userData.isFixed) return;
        if (part instanceof Mesh) part.material = this.pen.fill(color, opacity);
        if (part instanceof Line) part.material = this.pen.stroke(isSelected ? COLORS.SELECTED_BLOCK_BORDER : color);
      }),
    );
    shape.traverse((part) => part instanceof Mesh && this.targets.set(part, [item]));
  }

  statusesUpdate(statuses: SeatStatusMap): void {
    const ofArea = new Map([...this.areas.keys()].map((id) => [id, [] as string[]]));
    for (const [key, status] of Object.entries(statuses)) ofArea.get(groupIdOf(key))?.push(status);
    for (const [id, area] of this.areas) {
      const own = ofArea.get(id)!;
      const free = own.filter((status) => status === AVAILABLE).length;
      const isBlocked = area.facts.sgType === SEAT_GROUP_TYPES.STANDING && own.includes(BLOCKED);
      area.statusUpdate(free ? AVAILABLE : isBlocked ? BLOCKED : BOOKED, free);
    }
    // A seat of which nothing is known can't be offered.
    for (const [id, seat] of this.seats) seat.statusUpdate(statuses[id] ?? BOOKED);
  }

  /** Without any group, every seat is active. */
  activateGroups(groupIds: readonly (string | number)[] = []): void {
    const active = new Set(groupIds.map(String));
    for (const [id, seat] of this.seats) seat.setActive(!active.size || active.has(groupIdOf(id)));
  }

  /** An area of which a place is painted shows as selected. */
  recolorSeats(paint: readonly { seatId: string; color: string }[], restore: readonly { seatId: string }[]): void {
    for (const { seatId, color } of paint) this.seats.get(seatId)?.changeColor(color);
    for (const { seatId } of restore) this.seats.get(seatId)?.changeColor();
    const selected = new Set(paint.map(({ seatId }) => groupIdOf(seatId)));
    for (const [id, area] of this.areas) area.setSelected(selected.has(id));
  }
}
