// The seat chart provider's script, as far as the dashboard uses it.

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
  /** A general admission area is picked with all its places. */
  takesWholeAreas?: boolean;
  onSelectionChange: (seats: PickedSeat[]) => void;
}

export interface DesignerOptions {
  features: { disabled: string[] };
  /** Called once the draft is saved. */
  onExitRequested: () => void;
}

export interface Embedded {
  /** Loads what it shows, the first time too. */
  refresh: () => Promise<void>;
  clearSelection?: () => void;
  destroy: () => void;
}

export interface SeatCharts {
  showChart: (container: HTMLElement, options: ChartOptions) => Embedded;
  showDesigner: (
    container: HTMLElement,
    options: DesignerOptions & { chartKey: string; designerKey: string },
  ) => Embedded;
}
