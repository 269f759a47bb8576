// What an event hires and buys: the items of its three lists, who needs them, and who supplies them.
import { DAY, HOUR } from "../../clock.ts";
import { seededDay } from "../../seed.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { dayText, toApiDay, toApiTime, toIso } from "../../times.ts";
import { table } from "../../table.ts";
import { enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { advances } from "../advances.ts";
import { artists } from "../artists.ts";
import { movesWithEvent } from "../programme.ts";
import { workOut } from "./quantities.ts";
import { riderItems, type RiderItem } from "./rider-items.ts";

export const HIRE_LINE = "hire_line";
export const HIRE_NEED = "hire_need";
export const HIRE_SUPPLIER = "hire_supplier";

interface HistoryEntry {
  id: number;
  at: string;
  kind: string;
  /** "user" or "orin". */
  actor_kind: string;
  actor_name: string | null;
}

export const lineFields = {
  /** "production", "backline" or "hospitality". */
  list: "production",
  name: "",
  category: noText,
  supplier_id: noNumber,
  /** "needed", "ordered", "confirmed", "arrived", "returned" or "cancelled"; of what is bought also "bought" and "delivered". */
  status: "needed",
  /** What one costs for the whole time. */
  unit_cents: noNumber,
  notes: noText,
  /** Set by hand, where it isn't what the needs come to. */
  starts_on: noText,
  ends_on: noText,
};

const ofLine = {
  ...lineFields,
  removed: false,
  /** What the supplier has promised, where they have answered, and for which days. */
  promised: noNumber,
  promised_for: noText,
  history: [] as HistoryEntry[],
};
export type HireLineRow = WorkspaceRow & typeof ofLine;

export const needFields = {
  line_id: 0,
  quantity: 1,
  /** None for the whole site. */
  talent_booking_id: noNumber,
  stage_id: noNumber,
  days: [] as string[],
  /** Others can use it on other days. */
  shared: true,
  dressing_room: noText,
};

const ofNeed = {
  ...needFields,
  /** What the act's rider said when somebody last looked at it. */
  rider: null as RiderItem | null,
  /** What it says since then; 0 for nothing. */
  rider_change: null as { quantity: number } | null,
  removed: false,
};
type HireNeedRow = WorkspaceRow & typeof ofNeed;

export const supplierFields = {
  name: "",
  email: noText,
  /** On the event's clock. */
  delivery_at: noText,
  collection_at: noText,
  /** The outside team that they are. */
  organisation_id: noNumber,
};

export interface SentList {
  at: string;
  items: { line_id: number; name: string; quantity: number; days?: string }[];
  /** When they were to deliver and collect. */
  times?: string[];
}

const ofSupplier = {
  ...supplierFields,
  /** What they were last sent, by list. */
  sent: {} as Record<string, SentList>,
};
export type HireSupplierRow = WorkspaceRow & typeof ofSupplier;

export const packageFields = {
  name: "",
  items: [] as { list: string; name: string; quantity: number }[],
};

export const newLine = (values: Partial<typeof ofLine> & { eventId: string }) => ({
  ...structuredClone(ofLine),
  ...values,
});
export const newNeed = (values: Partial<typeof ofNeed> & { eventId: string }) => ({
  ...structuredClone(ofNeed),
  ...values,
});

export const newSupplier = (values: Partial<typeof ofSupplier> & { eventId: string }) => ({
  ...structuredClone(ofSupplier),
  ...values,
});

type Settings = { id: string; buffer_before_days: number; buffer_after_days: number; version: number };
const settings = table<Settings>();

export const settingsOf = (world: World, eventId: string): Settings =>
  settings(world).find(eventId) ??
  settings(world).add({ id: eventId, buffer_before_days: 1, buffer_after_days: 1, version: 1 });

type SeededLine = Partial<typeof ofLine> & { eventId: string; needs: Partial<typeof ofNeed>[] };

const SUPPLIERS = [
  {
    id: "1",
    eventId: "101",
    name: "Harbour Sound & Light",
    email: "orders@harbour-sound.example",
    organisation_id: 4,
  },
  { id: "2", eventId: "101", name: "Quayside Backline", email: "hello@quayside-backline.example" },
  { id: "3", eventId: "108", name: "Lakeland Backline", email: "hire@lakeland-backline.example" },
  { id: "4", eventId: "108", name: "Fell Site Services", email: "yard@fell-site.example" },
];

const PRICES: Record<string, number> = {
  "monitor wedge": 2_500,
  "guitar amplifier": 6_000,
  "bass amplifier": 6_500,
  "di box": 800,
  "media player": 9_000,
  "dj mixer": 11_000,
  "drum riser": 4_000,
  towel: 300,
  "still water": 60,
};
/** As suppliers read it. */
export const periodText = (first: string | number, last: string | number): string =>
  `${dayText(first)} to ${dayText(last)}`;

/** Who supplies the backline of an event. */
const BACKLINE: Record<string, number> = { 101: 2, 108: 3 };

export const plainName = (name: string): string => name.trim().toLowerCase().replace(/s$/, "");

/** The items in the riders of everybody who has signed, and what each event hires by itself. */
function seeded(world: World): SeededLine[] {
  const show = (eventId: string, days = 0) => toApiDay(seededDay(world, eventId) + days * DAY);
  const festival = [0, 1, 2].map((day) => show("108", day));
  const own = (eventId: string, name: string, quantity: number, days: string[], values: Partial<typeof ofLine>) => ({
    eventId,
    name,
    ...values,
    needs: [{ quantity, days }],
  });
  const lines: SeededLine[] = [
    own("101", "PA for two days", 2, [show("101")], {
      category: "Sound",
      supplier_id: 1,
      status: "ordered",
      unit_cents: 74_000,
    }),
    own("101", "Haze machine", 1, [show("101")], { category: "Lighting", supplier_id: 1, unit_cents: 4_500 }),
    own("101", "Crowd barrier", 24, [show("101")], { category: "Site" }),
    own("108", "Crowd barrier", 400, festival, { category: "Site", supplier_id: 4, unit_cents: 650 }),
    own("108", "Generator, 60 kVA", 5, festival, { category: "Power", supplier_id: 4, unit_cents: 48_000 }),
    own("108", "Accessible toilet", 12, festival, { category: "Site", supplier_id: 4, unit_cents: 9_500 }),
  ];
  const byItem = new Map<string, SeededLine>();
  for (const advance of advances(world).all())
    for (const { list, name, category, need } of riderItems(world, advance)) {
      const key = [advance.eventId, list, plainName(name)].join("/");
      const isHired = list === "backline";
      const line = byItem.get(key) ?? {
        eventId: advance.eventId,
        list,
        name,
        category,
        supplier_id: (isHired && BACKLINE[advance.eventId]) || null,
        unit_cents: PRICES[plainName(name)] ?? null,
        needs: [],
      };
      byItem.set(key, line);
      // One act has since changed its mind.
      const hasChanged = advance.talent_booking_id === 2 && name === "Monitor wedge";
      const before = { ...need.rider, quantity: need.quantity - 2 };
      line.needs.push(
        hasChanged
          ? { ...need, quantity: before.quantity, rider: before, rider_change: { quantity: need.quantity } }
          : need,
      );
    }
  return [...lines, ...byItem.values()];
}

/** Everything of the festival, which is over, has come and gone. */
const statusOf = ({ eventId, list, status = "needed" }: Omit<SeededLine, "needs">) =>
  eventId === "108" ? (list === "hospitality" ? "delivered" : "returned") : status;

export const hireLines = workspaceTable(ofLine, (world) =>
  seeded(world).map(({ needs: _, ...line }, place) => ({
    ...line,
    id: String(place + 1),
    status: statusOf(line),
  })),
);

/** What an act, a stage or the whole site needs of an item. */
export const hireNeeds = workspaceTable(ofNeed, (world) =>
  seeded(world)
    .flatMap(({ eventId, needs }, place) => needs.map((need) => ({ ...need, eventId, line_id: place + 1 })))
    .map((need, place) => ({ ...need, id: String(place + 1) })),
);

export const hireSuppliers = workspaceTable(ofSupplier, (world) =>
  SUPPLIERS.map((supplier) => {
    const day = seededDay(world, supplier.eventId);
    const until = supplier.eventId === "108" ? 3 : 1;
    const isAsked = supplier.organisation_id === 4;
    const days = periodText(day - DAY, day + DAY);
    const items = [
      { line_id: 1, name: "PA for two days", quantity: 2, days },
      { line_id: 2, name: "Haze machine", quantity: 1, days },
    ];
    return {
      ...supplier,
      ...(isAsked && { sent: { production: { at: toIso(world.startedAt.getTime() - 2 * DAY), items } } }),
      delivery_at: toApiTime(day - DAY + 8 * HOUR),
      collection_at: toApiTime(day + until * DAY + 10 * HOUR),
    };
  }),
);

movesWithEvent(HIRE_LINE, hireLines, ({ starts_on, ends_on }, moved) => ({
  starts_on: moved(starts_on),
  ends_on: moved(ends_on),
}));
movesWithEvent(HIRE_NEED, hireNeeds, ({ days }, moved) => ({ days: days.map((day) => moved(day)) }));
movesWithEvent(HIRE_SUPPLIER, hireSuppliers, ({ delivery_at, collection_at }, moved) => ({
  delivery_at: moved(delivery_at),
  collection_at: moved(collection_at),
}));

export const hirePackages = workspaceTable(packageFields, () => [
  {
    id: "1",
    eventId: "101",
    name: "Singer with guitar",
    items: [
      { list: "backline", name: "Monitor wedge", quantity: 2 },
      { list: "backline", name: "DI box", quantity: 1 },
      { list: "hospitality", name: "Towel", quantity: 1 },
    ],
  },
]);

/** Goods of a line that were counted in, or back out. */
interface CountRow {
  id: string;
  eventId: string;
  line_id: number;
  /** "arrived" or "returned". */
  direction: string;
  quantity: number;
  damaged: number;
  note: string | null;
  request_key: string | null;
  at: string;
  by: string;
}
export const hireCounts = table<CountRow>((world) =>
  hireLines(world)
    .all(({ status }) => status === "returned")
    .flatMap((line) =>
      ["arrived", "returned"].map((direction, place) => ({
        id: `${line.id}0${place}`,
        eventId: line.eventId,
        line_id: Number(line.id),
        direction,
        quantity: workOut(line.list, needsOf(world, line)).quantity,
        damaged: 0,
        note: null,
        request_key: null,
        at: toIso(seededDay(world, line.eventId) + (place ? 4 : -1) * DAY + 9 * HOUR),
        by: "Mara Lindqvist",
      })),
    ),
);

/** Without those of an act that no longer plays. */
export const needsOf = (world: World, line: Pick<HireLineRow, "id">): HireNeedRow[] =>
  hireNeeds(world).all(
    ({ line_id, removed, talent_booking_id }) =>
      line_id === Number(line.id) && !removed && (!talent_booking_id || !!artists(world).find(talent_booking_id)),
  );

export const currencyAt = (world: World, eventId: string): string => mainCurrencyOf(world.events.find(eventId)!);

/** For measuring: items of the backline list, each needed by two. */
export function addManyHireLines(world: World, eventId: string, count: number): void {
  for (let place = 1; place <= count; place++) {
    const values = { eventId, list: "backline", name: `Item ${place}`, category: `Category ${place % 25}` };
    const line = enter(world, HIRE_LINE, hireLines, newLine(values));
    for (const quantity of [1, 2])
      enter(world, HIRE_NEED, hireNeeds, newNeed({ eventId, line_id: Number(line.id), quantity }));
  }
}
