import {
  colorOfStatus,
  SEAT_GROUP_TYPES,
  SEAT_STATUSES,
  type Point,
  type SeatStatus,
  type StatusColors,
} from "./seat-map-data";

const DIMMED = 0.3;

export interface ItemFacts {
  /** The seat's id; of an area or a block, its group's. */
  id: string;
  sgId: string;
  sgType: (typeof SEAT_GROUP_TYPES)[keyof typeof SEAT_GROUP_TYPES];
  tierId: string;
  label: string;
  sectionLabel: string;
  rowLabel: string;
  /** In the scene. */
  centre: Point;
  objectType?: "UNCLICKABLE_TABLE";
  isExternalLink?: boolean;
  externalLink?: string;
  /** Stands in for the colours of the statuses. */
  color?: string;
  /** Of another tier than the one that is singled out. */
  isDimmed?: boolean;
}

type Paint = (color: string, opacity: number, isSelected: boolean) => void;

/** A seat, standing area or block on the map: what it is, and the state that decides its colour. */
export class MapItem {
  status: SeatStatus;
  availableCount = 0;
  #forcedColor: string | undefined;
  #isDisabled = false;
  #isSelected = false;

  constructor(
    readonly facts: ItemFacts,
    private readonly paint: Paint,
    private readonly ownColors: StatusColors,
  ) {
    this.status = this.isSeat ? SEAT_STATUSES.AVAILABLE : SEAT_STATUSES.BOOKED;
    this.#repaint();
  }

  get isSeat(): boolean {
    return this.facts.sgType === SEAT_GROUP_TYPES.SEATED;
  }
  get allowColorUpdateByStatus(): boolean {
    return !this.#forcedColor;
  }
  get color(): string {
    return this.#forcedColor ?? this.facts.color ?? this.ownColors[this.status] ?? colorOfStatus(this.status);
  }
  get opacity(): number {
    return this.#isDisabled || this.facts.isDimmed ? DIMMED : 1;
  }
  /** A seat of any status can be marked; an area only while it has room. */
  get isClickable(): boolean {
    if (this.facts.objectType || this.#isDisabled) return false;
    return this.isSeat || !!this.facts.color || this.status === SEAT_STATUSES.AVAILABLE;
  }

  statusUpdate(status: SeatStatus, availableCount = 0): void {
    if (this.facts.objectType || (status === this.status && availableCount === this.availableCount)) return;
    Object.assign(this, { status, availableCount });
    this.#repaint();
  }
  /** Without a colour it follows its status again. */
  changeColor(color?: string): void {
    this.#forcedColor = color;
    this.#repaint();
  }
  setActive(isActive: boolean): void {
    this.#isDisabled = !isActive;
    this.#repaint();
  }
  setSelected(isSelected: boolean): void {
    this.#isSelected = isSelected;
    this.#repaint();
  }

  #repaint(): void {
    this.paint(this.color, this.opacity, this.#isSelected);
  }
}
