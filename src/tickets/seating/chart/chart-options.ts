// A seat chart and its designer, as the screens use them.

export interface PickedSeat {
  id: string;
  label: string;
  category: string;
  status: string;
}

export interface ChartOptions {
  chartEventId: string;
  /** The statuses of the seats that can be picked. */
  selectable: readonly string[];
  /** The seats that start picked. */
  selected?: readonly string[];
  maxSelected?: number;
  onSelectionChange: (seats: PickedSeat[]) => void;
}

export interface DesignerOptions {
  features: { disabled: string[] };
  /** Called once the draft is saved. */
  onExitRequested: () => void;
}

export interface Embedded {
  /** Draws it anew, the first time too. */
  refresh: () => Promise<void>;
  clearSelection?: () => void;
  destroy: () => void;
}
