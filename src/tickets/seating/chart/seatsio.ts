// What the seat chart provider's script has, and the chart and the designer made out of it.
import type { ChartOptions, DesignerOptions, Embedded, PickedSeat } from "./chart-options";

/** A seat, or a general admission area as one. */
export interface ChartObject {
  id: string;
  label: string;
  status: string;
  category?: { key: string | number } | null;
}

export interface Place {
  divId: string;
  /** Opens the organiser's charts. */
  secretKey: string;
}

export interface EventManagerOptions extends Place {
  event: string;
  mode: "select";
  /**
   * Ids, not objects: the seats to show as picked when it is drawn.
   */
  selectedObjects: string[];
  maxSelectedObjects?: number;
  isObjectSelectable: (object: ChartObject) => boolean;
  onObjectSelected: (object: ChartObject) => void;
  onObjectDeselected: (object: ChartObject) => void;
}

export interface DesignerSettings extends Place, DesignerOptions {
  chartKey: string;
}

/**
 * The part that the chart and the designer have in common, and all that is called on them here.
 */
interface Drawing {
  render: () => unknown;
  destroy: () => void;
}

export interface Seatsio {
  EventManager: new (options: EventManagerOptions) => Drawing;
  SeatingChartDesigner: new (settings: DesignerSettings) => Drawing;
}

declare global {
  interface Window {
    seatsio?: Seatsio;
  }
}

// The provider may run these in a frame of its own, by their text, so they use nothing from outside themselves.
const isAny = () => true;
/**
 * "free" is the provider's word; seatOf turns it into "available", the word that the screens use.
 */
const isFree = ({ status }: ChartObject) => status === "free";
const isFreeOrBlocked = ({ status }: ChartObject) => status === "free" || status === "blocked";

/**
 * The key may be a number, so 3 becomes "3" and can be compared with the categories' text. An
 * object without a category gets an empty one.
 */
const seatOf = ({ id, label, status, category }: ChartObject): PickedSeat => ({
  id,
  label,
  category: String(category?.key ?? ""),
  status: status === "free" ? "available" : status,
});

export function showChart({ EventManager }: Seatsio, place: Place, options: ChartOptions): Embedded {
  const { chartEventId, selectable, selected = [], maxSelected, onSelectionChange } = options;
  // Seats that start picked are known by id alone, so the id stands in for the label, and category
  // and status are empty until the provider reports the object. The map keeps one entry for each
  // id.
  const picked = new Map(selected.map((id) => [id, { id, label: id, category: "", status: "" }]));
  let chart: Drawing | undefined;

  // Draws from picked and not from the options, so a redraw keeps what was picked since the start.
  async function refresh(): Promise<void> {
    // The old drawing has to go first, as the new one is put in the same element.
    chart?.destroy();
    chart = new EventManager({
      ...place,
      event: chartEventId,
      mode: "select",
      selectedObjects: [...picked.keys()],
      maxSelectedObjects: maxSelected,
      isObjectSelectable: selectable.includes("booked")
        ? isAny
        : selectable.includes("blocked")
          ? isFreeOrBlocked
          : isFree,
      // Callers get the whole selection each time, not just the change. Picking an id again
      // replaces its entry.
      onObjectSelected(object) {
        picked.set(object.id, seatOf(object));
        onSelectionChange([...picked.values()]);
      },
      onObjectDeselected({ id }) {
        picked.delete(id);
        onSelectionChange([...picked.values()]);
      },
    });
    await chart.render();
  }

  return {
    refresh,
    // Draws the chart anew without its seats, and does nothing when none are picked. It doesn't
    // call onSelectionChange, so the caller has to empty its own list.
    clearSelection() {
      if (!picked.size) return;
      picked.clear();
      void refresh();
    },
    destroy: () => chart?.destroy(),
  };
}

/**
 * One designer is made and kept: refresh renders that same one, where showChart makes a new
 * drawing each time.
 */
export function showDesigner({ SeatingChartDesigner }: Seatsio, settings: DesignerSettings): Embedded {
  const designer = new SeatingChartDesigner(settings);
  return { refresh: async () => void (await designer.render()), destroy: () => designer.destroy() };
}
